import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { BillDetailFooter, type FooterOption } from '../../bill/details/BillDetailFooter';
import { SavedGoodsRow } from '../../bill/details/cells/SavedGoodsRow';
import { VoidedNote } from '../../bill/details/VoidedNote';
import { DetailOptions } from '../../bill/history/transfers/DetailOptions';
import type { ShopBill, ShopBillLine } from '../../bill/history/transfers/ShopBill';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { usePrintKey } from '../../print/usePrintKey';

export type DetailCell = [title: TextKey, value: unknown];

interface GoodsText {
  figure: string;
  note?: string;
}

interface Props<Option> {
  title: string;
  /** The bill; without one nothing can be done yet. */
  bill?: Pick<ShopBill, 'flag'>;
  /** Stands there when the bill couldn't be read. */
  unread: ReactNode;
  /** What the bill says, in groups. */
  groups: DetailCell[][];
  lines: readonly ShopBillLine[];
  /** What stands beside some lines of a style, or beside one. */
  textOf: (lines: readonly ShopBillLine[]) => GoodsText;
  totalNum: number;
  /** Left out where the user may not see amounts. */
  totalMoney?: number;
  options: FooterOption<Option>[];
  onSelect: (option: Option) => void;
  /** Shows the goods of a line. */
  onGoods?: (line: ShopBillLine) => void;
  menu?: ReactNode;
  /** Between the particulars and the goods. */
  children?: ReactNode;
}

type Row =
  | { style: readonly ShopBillLine[]; line?: undefined }
  | { style: readonly ShopBillLine[]; line: ShopBillLine };

/** Styles with the same code are one entry. */
function stylesOf(lines: readonly ShopBillLine[]) {
  const styles = new Map<string, ShopBillLine[]>();
  for (const line of lines) {
    const code = String(line.dresCode || '');
    styles.set(code, [...(styles.get(code) ?? []), line]);
  }
  return [...styles.values()];
}

type Quantity = 'num' | 'commitNum' | 'deliverNum' | 'actualMoveNum' | 'money' | 'purMoney';

export const sumOf = (lines: readonly ShopBillLine[], field: Quantity) =>
  plus(0, ...lines.map((line) => Number(line[field]) || 0));

/** One bill between two shops, with everything that its state allows. */
export const ShopBillDetails = observer(function ShopBillDetails(props: Props<unknown>) {
  const { title, bill, unread, groups, lines, textOf, options, onSelect, onGoods, menu } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [open, setOpen] = useState<readonly string[]>([]);
  const isFlat = stores.commonStore.goodsSelectionMode === 'SKU';
  const keyOf = ([line]: readonly ShopBillLine[]) => String(line.dresCode || '');
  const rows: Row[] = isFlat
    ? lines.map((line) => ({ style: [line], line }))
    : stylesOf(lines).flatMap((style) => [
        { style },
        ...(open.includes(keyOf(style)) ? style.map((line) => ({ style, line })) : []),
      ]);

  const toggle = (key: string) =>
    setOpen(open.includes(key) ? open.filter((one) => one !== key) : [...open, key]);

  usePrintKey(() => {
    if (bill && options.some(({ type }) => type === DetailOptions.PRINT))
      onSelect(DetailOptions.PRINT);
  });

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        statusBarStyle="dark-content"
        navigationRightItem={menu}
      />
      <DuoContentSafeAreaView>
        {bill ? (
          <>
            {Number(bill.flag) === -1 ? <VoidedNote /> : null}
            <FlatList
              style={styles.list}
              data={rows}
              keyExtractor={(_row, index) => String(index)}
              initialNumToRender={14}
              ListHeaderComponent={
                <View>
                  {groups.map((cells) => (
                    <View key={cells[0]?.[0]} style={styles.group}>
                      {cells.map(([name, value]) => (
                        <FormEditorCell
                          key={name}
                          title={t(name)}
                          value={String(value ?? '')}
                          readOnly
                          showSeparator
                        />
                      ))}
                    </View>
                  ))}
                  {props.children}
                </View>
              }
              renderItem={({ item: { style, line } }) =>
                line ? (
                  <>
                    <SavedGoodsRow
                      line={line}
                      {...textOf([line])}
                      isNested={!isFlat}
                      onPress={onGoods && (() => onGoods(line))}
                    />
                    {line.rem ? (
                      <Text style={styles.remark}>{captioned(t('remark'), line.rem)}</Text>
                    ) : null}
                  </>
                ) : (
                  <SavedGoodsRow
                    line={style[0]}
                    {...textOf(style)}
                    isStyle
                    isOpen={open.includes(keyOf(style))}
                    onPress={() => toggle(keyOf(style))}
                  />
                )
              }
            />
            <BillDetailFooter
              totalNum={props.totalNum}
              totalMoney={props.totalMoney ?? ''}
              options={options}
              onSelect={onSelect}
            />
          </>
        ) : (
          <View style={styles.list}>{unread}</View>
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
}) as <Option>(props: Props<Option>) => ReactNode;

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    list: { flex: 1 },
    group: { marginTop: 10 },
    remark: {
      ...texts(theme).note,
      paddingLeft: 76,
      paddingRight: 16,
      paddingBottom: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}
