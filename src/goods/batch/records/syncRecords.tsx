import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FilterType } from '../../../components/filter/FilterType';
import { SearchView } from '../../../components/filter/SearchView';
import { SlideFilterComponent } from '../../../components/filter/SlideFilterComponent';
import { DayHeader } from '../../../components/list/DayHeader';
import { ListBaseStore, type ListParams } from '../../../components/list/ListBaseStore';
import { PagedList } from '../../../components/list/PagedList';
import { sectionsByDay } from '../../../components/list/sectionsByDay';
import { showError } from '../../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { DateUtl } from '../../../core/DateUtl';
import { type TextKey, t } from '../../../core/i18n';
import { stores } from '../../../core/stores';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { operation, type Rows } from '../../../net/operation';
import { GoodsApi } from '../../GoodsApi';
import { AdjustSpuCell } from './AdjustSpuCell';

/** What became of one goods in one shop. */
export const SyncStatus = { Existed: 0, SyncSuccess: 1, SyncFailed: -1 } as const;

const STATUS_NAMES: Record<string, TextKey> = {
  [SyncStatus.Existed]: 'goodsExisted',
  [SyncStatus.SyncSuccess]: 'syncSuccess',
  [SyncStatus.SyncFailed]: 'syncFailed',
};

interface SyncRun {
  id: number;
  createdDate: string;
  totalNum: number;
  vxCaption?: { shopIds?: string; createdBy?: string };
}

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
  filters: ListParams = {};

  constructor(readonly id: number) {
    super();
    makeObservable(this, {
      searchToken: observable,
      filters: observableRef,
      setSearchToken: action,
      setFilters: action,
    });
  }

  setSearchToken(text: string) {
    this.searchToken = text;
  }

  setFilters(values: ListParams) {
    this.filters = values;
  }

  /** The same goods stands there once for each shop. */
  protected override rowKey({ tenantSpuId, shopId }: SyncedGoods) {
    return `${tenantSpuId} ${shopId}`;
  }

  override formData(): ListParams {
    const { id, searchToken, filters } = this;
    const status = [filters.status ?? []].flat()[0];
    return { id, searchToken, ...(filters.shopId && { shopId: filters.shopId }), status };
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
      <View style={styles.page}>
        <NavigationHeaderWithRoute navigationTitleItem={t('syncRecords')} />
        <DuoContentSafeAreaView style={styles.page}>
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
      </View>
    );
  },
);

const filters = () => [
  {
    ...{ key: 'shopId', title: t('shop'), filterType: FilterType.DropDownType },
    datas: stores.commonStore.shops.map(({ id, name }) => ({ key: id, title: name })),
  },
  {
    ...{ key: 'status', title: t('state'), filterType: FilterType.RadioType },
    datas: Object.entries(STATUS_NAMES).map(([key, title]) => ({ key, title: t(title) })),
  },
];

export const GoodsBatchSyncToShopDetailScreen = observer(function GoodsBatchSyncToShopDetailScreen({
  navigation,
  route,
}: ScreenProps<{ id: number }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new GoodsBatchSyncToShopDetailStore(route.params.id));
  const panel = useRef<SlideFilterComponent>(null);
  const reload = () => store.reload().catch(showError);
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('syncRecords')}
        navigationRightItem={t('filter')}
        onRightClickHandler={() => panel.current?.show()}
      />
      <DuoContentSafeAreaView style={styles.page}>
        <View style={styles.search}>
          <SearchView
            hint={t('searchByCodeName')}
            onTextChange={(text) => {
              store.setSearchToken(text);
              reload();
            }}
          />
        </View>
        <Text style={styles.tip}>{t('syncedGoodsNote')}</Text>
        <View style={styles.page}>
          <PagedList
            store={store}
            renderItem={({ item }) => (
              <AdjustSpuCell goods={item}>
                <Text style={styles.note}>{t(STATUS_NAMES[item.status])}</Text>
              </AdjustSpuCell>
            )}
          />
        </View>
        <SlideFilterComponent
          ref={panel}
          navigation={navigation}
          dataSource={filters()}
          onValueChanged={(values) => {
            store.setFilters(values);
            reload();
          }}
        />
      </DuoContentSafeAreaView>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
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
