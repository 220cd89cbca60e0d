/*
 * Puts the search bar, filter bar, shop selection and slide-in filter panel on one page with
 * sample data. Searching, changing the bar and confirming the panel write to the same result text,
 * so it shows the latest of them; the shop selection keeps its value in its own state. The bar
 * works on FilterBarModel objects that are built once, while the panel reads a constant list of
 * items and gets its brands from a loader.
 */
import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FilterBar } from '../../components/filter/FilterBar';
import { FilterBarModel } from '../../components/filter/FilterBarModel';
import { FilterType } from '../../components/filter/FilterType';
import { SearchBar } from '../../components/filter/SearchBar';
import { ShopMultiSelect } from '../../components/filter/ShopMultiSelect';
import { SlideFilterComponent } from '../../components/filter/SlideFilterComponent';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ShopChoice } from '../../components/filter/useShopSelect';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { useTheme } from '../../components/theme/ThemeKit';
import { navigationRef } from '../../navigation/navigationRef';
import { GalleryStack } from '../GalleryStack';

const shops = [
  { value: '1', label: '湖滨店' },
  { value: '2', label: '城西银泰店' },
  { value: '3', label: '滨江店' },
];
/**
 * Keys are numbers counted from 1 in the order of the titles: options('待付款', '待发货') gives keys 1
 * and 2. Inserting a title in the middle therefore shifts the keys after it.
 */
const options = (...titles: string[]) => titles.map((title, index) => ({ key: index + 1, title }));

/**
 * One item for each kind of filter on show. The list lives outside the component, so the panel
 * gets the same array on each render. The shop item reuses the shops of the page, whose options
 * have value and label where the others have key and title.
 */
const items: SlideFilterItem[] = [
  {
    key: 'date',
    title: '业务日期',
    filterType: FilterType.DateType,
    showExt: true,
    result: { start: '2026-12-22', end: '2026-12-22' },
  },
  { key: 'series', title: '品牌', filterType: FilterType.DropDownType, options: [] },
  {
    key: 'state',
    title: '单据状态',
    subTitle: '（可多选）',
    filterType: FilterType.MultiSelectType,
    options: options('待付款', '待发货', '已完成', '已作废'),
  },
  {
    key: 'shopId',
    title: '门店',
    filterType: FilterType.MultiSelectShop,
    options: shops,
    enableMulti: true,
  },
  {
    key: 'pointsLabel',
    title: '积分',
    filterType: FilterType.RangeInput,
    placeholder: { min: '最低', max: '最高' },
  },
  {
    key: 'unConsumeDaysGte',
    title: '未消费天数',
    filterType: FilterType.InputType,
    showExt: true,
    keyboardType: 'numeric',
    maxLength: 9,
  },
  { key: 'onlyStock', title: '仅看有库存', filterType: FilterType.CheckBoxType },
];

/**
 * The name series matches the key of the brand item above, which starts with empty options.
 * Renaming one means renaming the other.
 */
const loaders = {
  series: async () => options('青禾', '木棉', '栖木', '南溪'),
};

export default function Filters() {
  return <GalleryStack>{FilterPage}</GalleryStack>;
}

/**
 * Builds the three models of the bar: a date, a single choice and a choice in several steps.
 * Values are assigned onto a real FilterBarModel instead of using plain objects, so the methods of
 * the class stay available.
 */
function barItems() {
  const date = Object.assign(new FilterBarModel(), { key: 'dateRange', type: 'date' });
  // Done in a second step because the text comes from a method of the finished model.
  date.displayName = date.dateDisplayName();
  // The selected key '-1' must be present in dataSource, so the entry for all shops is put in
  // front of the real ones. Its label is the same as the displayName shown at the start.
  const shop = Object.assign(new FilterBarModel(), {
    key: 'shopId',
    type: 'one',
    displayName: '全部门店',
    currentSelectedKey: '-1',
    dataSource: [
      { key: '-1', displayName: '全部门店' },
      ...shops.map(({ value, label }) => ({ key: value, displayName: label })),
    ],
  });
  // Up to three levels deep: 上装 holds 衬衫, which holds 短袖衬衫 under subData. T恤 has no subData and
  // ends at the second level, and the entry for all classes has an empty data list.
  const goodsClass = Object.assign(new FilterBarModel(), {
    key: 'class',
    type: 'mutil',
    displayName: '全部分类',
    multiStepDataSource: [
      { parent: { key: -1, title: '全部分类' }, data: [] },
      {
        parent: { key: 10, title: '上装' },
        data: [
          { key: 11, title: '衬衫', subData: [{ key: 111, title: '短袖衬衫' }] },
          { key: 12, title: 'T恤' },
        ],
      },
      { parent: { key: 20, title: '下装' }, data: [{ key: 21, title: '牛仔裤' }] },
    ],
  });
  return [date, shop, goodsClass] as FilterBarModel[];
}

function FilterPage() {
  const { colors } = useTheme();
  // The panel is opened by calling show on it and not through a prop. The ref is null until the
  // panel is mounted, hence the optional call.
  const panel = useRef<SlideFilterComponent>(null);
  const [text, setText] = useState('');
  const [shop, setShop] = useState<ShopChoice>([]);
  // barItems is passed without being called, so the models are made once. Rebuilding them on each
  // render would throw away anything stored on them.
  const [bar] = useState(barItems);
  // Results of the bar and the panel are written as JSON, which leaves out fields that are
  // undefined; a search is written as plain text.
  const [result, setResult] = useState('');
  return (
    <View style={styles.page}>
      <SearchBar
        historyKey="gallery"
        hint="货号、名称"
        value={text}
        onChangeText={setText}
        onSubmitSearch={(searched) => setResult(`搜索：${searched}`)}
      />
      <FilterBar
        items={bar}
        onUpdateFilterParam={({ key, currentSelectedKey, currentSelectedDateRange }) =>
          setResult(JSON.stringify({ key, currentSelectedKey, currentSelectedDateRange }))
        }
      />
      <View style={styles.shop}>
        <ShopMultiSelect multiple value={shop} options={shops} onChange={setShop} />
      </View>
      <ConfirmButton style={styles.button} text="筛选" onClick={() => panel.current?.show()} />
      <Text testID="result" style={{ margin: 16, color: colors.qk_secondaryInfoColor }}>
        {result}
      </Text>
      <SlideFilterComponent
        ref={panel}
        dataSource={items}
        lazyLoadOptions={loaders}
        navigation={navigationRef}
        onValueChanged={(values) => setResult(JSON.stringify(values))}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  shop: { marginTop: 12, alignItems: 'flex-start' },
  button: { margin: 16 },
});
