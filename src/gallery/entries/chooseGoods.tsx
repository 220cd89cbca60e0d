/*
 * Opens chooser screens with various params and prints at the top what they hand back. A table of
 * button name, route and params drives the page, so a further case needs only another row. Chosen
 * goods are kept as ids and go into the params of other rows, so the order of presses matters:
 * those rows start without goods until some have been chosen. shopEntry receives the component
 * together with the goods and staff routes it navigates to.
 */
import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { GoodsRow } from '../../goods/GoodsRow';
import goodsRoutes from '../../goods/routes';
import type { ScreenProps } from '../../navigation/ScreenProps';
import staffRoutes from '../../staff/routes';
import { shopEntry } from '../shopEntry';

/** What goods are chosen by, and what comes back. */
export default shopEntry(Choosers, goodsRoutes, staffRoutes);

/**
 * Maps the name on a button to the key that is handed to the property screen.
 */
const PROPERTIES = { 品牌: 'brandId', 季节: 'season', 面料: 'inmaterial', 分类: 'class' };

function Choosers({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [answer, setAnswer] = useState('');
  const [goods, setGoods] = useState<number[]>([]);

  // Keeps the ids for later params and prints the count with the names: two goods called A and B
  // give "2 款：A、B".
  function takeGoods(chosen: GoodsRow[]) {
    const ids = chosen.map(({ tenantSpuId }) => tenantSpuId);
    setGoods(ids);
    setAnswer(`${ids.length} 款：${chosen.map(({ name }) => name).join('、')}`);
  }
  // Prints the answer as JSON, so that null, an empty list and a list of ids can be told apart.
  const show = (value: unknown) => setAnswer(JSON.stringify(value));

  // Built again at each render, so the params carry the latest goods. With goods [5, 8, 9] the
  // second row gets 5 as conflictSpuIds and 8 and 9 as thisConflictSpuIds; with none chosen both
  // lists are empty. onSel gathers its arguments into one array, because show prints a single
  // value.
  const choosers: [name: string, route: string, params: object][] = [
    [
      '活动货品',
      'CommonGoodsSelectionScreen',
      {
        enableSelAll: true,
        enableClassMulti: true,
        selectedSpuIds: goods,
        onValueChanged: takeGoods,
        onSelAllWithFilterParams: show,
      },
    ],
    [
      '新增活动货品',
      'CommonGoodsSelectionScreen',
      {
        enableClassMulti: true,
        thisConflictSpuIds: goods.slice(1),
        conflictSpuIds: goods.slice(0, 1),
        submitNewlyGoodsFun: takeGoods,
      },
    ],
    [
      '单个货品',
      'CommonGoodsSelectionScreen',
      { singleSelection: true, onValueChanged: takeGoods },
    ],
    ['单个分类', 'ClassSelectonScreen', { onSel: (...pick: unknown[]) => show(pick) }],
    [
      '多个分类',
      'ClassSelectonScreen',
      { supportMultiSelect: true, defaultSelectIds: [-1], onMultiSel: show },
    ],
    [
      '含停用分类',
      'ClassSelectonScreen',
      { supportMultiSelect: true, showStopped: true, onMultiSel: show },
    ],
    [
      '活动门店',
      'MultiShopChooseScreen',
      {
        defaultChooseAllShop: true,
        emptyReturnNull: true,
        enableRemoveCurrShop: false,
        onSuccess: show,
      },
    ],
    ['授权门店', 'ShopSelectionScreen', { ids: [12], onShopDidSelected: show }],
  ];

  // Adds a row for each property: 品牌 becomes the button 选择品牌 with the key 'brandId', and all of
  // them share one route.
  for (const [name, key] of Object.entries(PROPERTIES)) {
    const params = { key, title: name, itemSelectedHandler: show };
    choosers.push([`选择${name}`, 'GoodsPropertyChooseScreen', params]);
  }
  // Added after the loop, so these buttons come last. The goodsId in the last row is the first of
  // the goods chosen before, and undefined if there are none.
  choosers.push(
    ['颜色', 'ColorScreen', { mode: 'choice', selectCallBack: show }],
    ['尺码', 'SizeScreen', { mode: 'choice', selectCallBack: show }],
    [
      '连锁货品尺码',
      'ColorSizePickScreen',
      { mode: 'size', goodsId: goods[0], saveCallBack: show },
    ],
  );

  // The name is the React key, so two rows must not share one, while a route may appear several
  // times with different params.
  return (
    <ScrollView style={styles.page}>
      <Text style={styles.answer} testID="answer">
        {answer}
      </Text>
      {choosers.map(([name, route, params]) => (
        <Pressable
          key={name}
          role="button"
          style={styles.button}
          onPress={() => navigation.navigate(route, params)}
        >
          <Text style={styles.buttonText}>{name}</Text>
        </Pressable>
      ))}
    </ScrollView>
  );
}

/**
 * Color and margin follow the spread text styles, so they replace whatever those set for the same
 * properties.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, padding: 20, backgroundColor: colors.qk_primaryBackgroundColor },
    button: { paddingVertical: 12 },
    buttonText: { ...text.name, color: colors.qk_primaryColor },
    answer: { ...text.body, marginVertical: 20, color: colors.qk_primaryInfoColor },
  });
}
