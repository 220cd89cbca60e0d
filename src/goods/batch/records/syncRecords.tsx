import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FilterType } from '../../../components/filter/FilterType';
import { ListFilters } from '../../../components/filter/ListFilters';
import type { SlideFilterItem } from '../../../components/filter/SlideFilterItem';
import { DayHeader } from '../../../components/list/DayHeader';
import { ListBaseStore, type ListParams } from '../../../components/list/ListBaseStore';
import { PagedList } from '../../../components/list/PagedList';
import { sectionsByDay } from '../../../components/list/sectionsByDay';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { stores } from '../../../core/stores';
import { type TextKey, t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { operation, type Rows } from '../../../net/operation';
import { GoodsApi, type SyncRun } from '../../GoodsApi';
import { AdjustSpuCell } from './AdjustSpuCell';

/** What became of one goods in one shop. */
export const SyncStatus = { Existed: 0, SyncSuccess: 1, SyncFailed: -1 } as const;

const STATUS_NAMES: Record<string, TextKey> = {
  [SyncStatus.Existed]: 'goodsExisted',
  [SyncStatus.SyncSuccess]: 'syncSuccess',
  [SyncStatus.SyncFailed]: 'syncFailed',
};

interface SyncedGoods {
  tenantSpuId: number;
  shopId: number;
  code: string;
  name: string;
  docId?: string;
  status: number;
  vxCaption?: { shopId?: string };
}

/** When goods were shared with other shops. */
export class GoodsBatchSyncToShopsRecordStore extends ListBaseStore<SyncRun> {
  constructor() {
    super();
    makeObservable(this, { sections: computed });
  }

  get sections() {
    return sectionsByDay(this.dataSource, ({ createdDate }) => createdDate).sort((a, b) =>
      b.key.localeCompare(a.key),
    );
  }

  override executeRequest(form: ListParams) {
    return GoodsApi.syncToOtherShopsRecord(form);
  }
}

const syncDetails = operation<Rows<SyncedGoods>>('vx-dres-syncToOtherShopsDetail');

class GoodsBatchSyncToShopDetailStore extends ListBaseStore<SyncedGoods> {
  searchToken = '';
  slideFilterParams: ListParams = {};

  constructor(readonly id: number) {
    super();
    makeObservable(this, {
      searchToken: observable,
      slideFilterParams: observableRef,
      slideFilterDataSource: computed,
      setSearchToken: action,
      slideFilterChanged: action,
    });
  }

  setSearchToken(text: string) {
    this.searchToken = text;
  }

  get slideFilterDataSource(): SlideFilterItem[] {
    return [
      {
        key: 'shopId',
        title: t('shop'),
        filterType: FilterType.DropDownType,
        options: stores.commonStore.shops.map(({ id, name }) => ({ key: id, title: name })),
      },
      {
        key: 'status',
        title: t('state'),
        filterType: FilterType.RadioType,
        options: Object.entries(STATUS_NAMES).map(([key, title]) => ({ key, title: t(title) })),
      },
    ];
  }

  slideFilterChanged({ shopId, status }: ListParams) {
    const [state] = [status ?? []].flat();
    this.slideFilterParams = { ...(shopId && { shopId }), ...(state && { status: state }) };
  }

  /** The same goods stands there once for each shop. */
  protected override rowKey({ tenantSpuId, shopId }: SyncedGoods) {
    return `${tenantSpuId} ${shopId}`;
  }

  override formData(): ListParams {
    const { id, searchToken, slideFilterParams } = this;
    return { id, searchToken, ...slideFilterParams };
  }

  override executeRequest({ id, wrapper, pageNo, pageSize, ...jsonParam }: ListParams) {
    return syncDetails({ id, wrapper, pageNo, pageSize, jsonParam });
  }
}

export const GoodsBatchSyncToShopsRecordScreen = observer(
  function GoodsBatchSyncToShopsRecordScreen({ navigation }: ScreenProps) {
    const styles = withPropsStyles(useTheme(), getStyles);
    const [store] = useState(() => new GoodsBatchSyncToShopsRecordStore());
    return (
      <Page>
        <NavigationHeaderWithRoute navigationTitleItem={t('syncRecords')} />
        <DuoContentSafeAreaView>
          <PagedList
            store={store}
            sections={store.sections}
            renderSectionHeader={({ section }) => <DayHeader day={section.key} />}
            renderItem={({ item }) => (
              <TouchableOpacity
                style={styles.row}
                accessibilityRole="button"
                onPress={() =>
                  navigation.navigate('GoodsBatchSyncToShopDetailScreen', { id: item.id })
                }
              >
                <View style={styles.texts}>
                  <Text style={styles.name}>{item.vxCaption?.shopIds}</Text>
                  <Text style={styles.note}>
                    {`${DateUtl.ruleTimeStr(item.createdDate)}  ${item.vxCaption?.createdBy ?? ''}`}
                  </Text>
                </View>
                <Text style={styles.note}>{t('goodsCount', { count: item.totalNum })}</Text>
              </TouchableOpacity>
            )}
          />
        </DuoContentSafeAreaView>
      </Page>
    );
  },
);

export const GoodsBatchSyncToShopDetailScreen = observer(function GoodsBatchSyncToShopDetailScreen({
  navigation,
  route,
}: ScreenProps<{ id: number }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new GoodsBatchSyncToShopDetailStore(route.params.id));
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('syncRecords')} />
      <DuoContentSafeAreaView>
        <ListFilters
          store={store}
          navigation={navigation}
          hint={t('searchByCodeName')}
          showScan={false}
        />
        <Text style={styles.tip}>{t('syncedGoodsNote')}</Text>
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <AdjustSpuCell goods={item}>
              <Text style={styles.note}>{t(STATUS_NAMES[item.status])}</Text>
            </AdjustSpuCell>
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    tip: { ...text.caption, height: 38, lineHeight: 38, paddingHorizontal: 16 },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 6 },
    name: text.value,
    note: text.note,
  });
}
