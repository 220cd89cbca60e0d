import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FilterType } from '../../../components/filter/FilterType';
import { SearchView } from '../../../components/filter/SearchView';
import { SlideFilterComponent } from '../../../components/filter/SlideFilterComponent';
import { PagedList } from '../../../components/list/PagedList';
import { showError } from '../../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { DateUtl } from '../../../core/DateUtl';
import { t } from '../../../core/i18n';
import { stores } from '../../../core/stores';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { AdjustSpuCell } from './AdjustSpuCell';
import {
  type ChangedGoods,
  GoodBatchPriceAdjustDetailsStore,
} from './GoodBatchPriceAdjustDetailsStore';

interface Params {
  id: number;
  /** "price", or the changed property. */
  propType?: string;
  propName?: string;
}

const shopFilter = () => ({
  ...{ key: 'shopId', title: t('shop'), filterType: FilterType.DropDownType },
  datas: [
    { key: '-1', title: t('allShops') },
    ...stores.commonStore.shops.map(({ id, name }) => ({ key: id, title: name })),
  ],
});

/** What became of each goods when many were changed at once. */
export const GoodBatchPriceAdjustDetailsScreen = observer(
  function GoodBatchPriceAdjustDetailsScreen({ navigation, route }: ScreenProps<Params>) {
    const { id, propType, propName = t('batchAdjustPrice') } = route.params;
    const styles = withPropsStyles(useTheme(), getStyles);
    const [store] = useState(() => new GoodBatchPriceAdjustDetailsStore(id, propType));
    const panel = useRef<SlideFilterComponent>(null);
    const reload = () => store.reload().catch(showError);
    const { adjustType, operater, adjustDate } = store;
    return (
      <View style={styles.page}>
        <NavigationHeaderWithRoute
          navigationTitleItem={propName}
          {...(store.isPrice && {
            navigationRightItem: t('filter'),
            onRightClickHandler: () => panel.current?.show(),
          })}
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
          <View style={styles.head}>
            <Text style={styles.note}>{[adjustType, operater].filter(Boolean).join('  ')}</Text>
            <Text style={styles.note}>{adjustDate ? DateUtl.dateTimeStrV2(adjustDate) : ''}</Text>
          </View>
          <View style={styles.page}>
            <PagedList
              store={store}
              renderItem={({ item }) => (
                <AdjustSpuCell goods={item}>
                  {linesOf(item).map((line) => (
                    <Text key={line} style={styles.change}>
                      {line}
                    </Text>
                  ))}
                </AdjustSpuCell>
              )}
            />
          </View>
          {store.isPrice ? (
            <SlideFilterComponent
              ref={panel}
              navigation={navigation}
              dataSource={[shopFilter()]}
              onValueChanged={(values) => {
                store.slideFilterChanged(values);
                reload();
              }}
            />
          ) : null}
        </DuoContentSafeAreaView>
      </View>
    );
  },
);

const CLEARED = '0';

/** What the goods had and have, a line for each value. */
function linesOf({ changedDataProps, originValue = '', oldValue, newValue }: ChangedGoods) {
  if (changedDataProps?.length) {
    return [changedDataProps.map(({ label, ov, nv }) => `${label}: ${ov} -> ${nv}`).join('； ')];
  }
  if (originValue.includes(',')) {
    const [lower, upper] = originValue.split(',');
    return [
      [t('invWarnLower'), lower],
      [t('invWarnUpper'), upper],
    ].flatMap(([name, bound]) =>
      bound ? `${name}  ===>  ${bound === CLEARED ? t('clear') : bound}` : [],
    );
  }
  return oldValue === undefined && newValue === undefined
    ? []
    : [`${oldValue || t('notSet')}  ===>  ${newValue || t('notSet')}`];
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
    head: {
      flexDirection: 'row',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
      paddingVertical: 8,
    },
    note: text.note,
    change: { ...text.note, color: colors.qk_primaryColor },
  });
}
