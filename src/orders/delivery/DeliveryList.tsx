/*
 * Lists the open lines of an order by style, with a count for what moves now on each size. All
 * counting state lives in the DeliveryCounts passed in: its visibleRows decide which rows exist,
 * and presses and typed numbers go back to it as fill, toggle, selectColor or setNum. Style
 * headers and size rows are siblings in one flat list, so opening a style adds rows to the list
 * instead of nesting them. Headers show sums over a style, size rows a single line of the order.
 */
import { observer } from 'mobx-react-lite';
import { FlatList, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { goodsKeyOf } from '../../bill/editor/styleMap';
import { isGiftLine } from '../../bill/giftLine';
import { NumberField } from '../../components/form/NumberField';
import { Stepper } from '../../components/form/Stepper';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { EmptyView } from '../../components/list/EmptyView';
import { fieldScroll } from '../../components/list/fieldScroll';
import { RowTitle, RowWithButtons } from '../../components/list/RowWithButtons';
import { GoodsKZImageView } from '../../components/picture/GoodsKZImageView';
import { goodsPicture } from '../../components/picture/goodsPicture';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { plus } from '../../core/numbers/DecimalMath';
import { stepped } from '../../core/numbers/stepped';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { countKeyOf, type DeliveryCounts, type DeliveryRow, openNum } from './DeliveryCounts';
import type { OrderLine } from './OrderDetailsStore';

/**
 * Used both for the size asked of goodsPicture and for the box it is drawn in, so the two stay
 * equal.
 */
const PICTURE = 60;

interface Props {
  counts: DeliveryCounts;
  /** What the columns of open and of counted pieces are called. */
  openTitle: TextKey;
  /**
   * This key and openTitle label the summary lines as well as the column titles, so one wording
   * has to fit both places.
   */
  nowTitle: TextKey;
  emptyText: string;
}

/** What is still to come of an order, with fields for what moves now. */
export const DeliveryList = observer(function DeliveryList(props: Props) {
  const { counts, emptyText } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <FlatList
      style={styles.list}
      data={counts.visibleRows}
      keyExtractor={({ type, key }) => `${type} ${key}`}
      initialNumToRender={14}
      windowSize={7}
      keyboardShouldPersistTaps="handled"
      ListHeaderComponent={counts.orgSPUsMap.size > 1 ? <WholeOrder {...props} /> : null}
      ListEmptyComponent={<EmptyView desc={emptyText} />}
      renderItem={({ item }) => <Row {...props} row={item} />}
      renderScrollComponent={fieldScroll}
    />
  );
});

/** All or nothing: whoever hands over one style of thirty begins with none. */
const WholeOrder = observer(function WholeOrder({ counts, openTitle, nowTitle }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The outer map holds one inner map per style, so this flattens two levels: styles with three
  // and two SKUs give five lines. Closed styles count too, as visibleRows plays no part here.
  const skus = [...counts.orgSPUsMap.values()].flatMap((own) => [...own.values()]);
  // The count decides what the button does. At 0 it reads as select all and calls fillAll(true);
  // at 7 it reads as clear and calls fillAll(false). A partly counted order is therefore cleared
  // first and filled with a second press.
  const num = counts.totalDeliveryNum;
  return (
    <View style={[styles.style, styles.whole]}>
      <Text style={[styles.note, styles.main]}>
        {`${t(nowTitle)} `}
        <Text style={styles.num}>{num}</Text>
        {` / ${t(openTitle)} ${plus(0, ...skus.map(openNum))}`}
      </Text>
      <TouchableOpacity
        style={styles.all}
        accessibilityRole="button"
        onPress={() => counts.fillAll(!num)}
      >
        <Text style={styles.link}>{t(num ? 'clear' : 'selectAll')}</Text>
      </TouchableOpacity>
    </View>
  );
});

/**
 * Header rows pass on just the spuId and size rows look their line up again, so both draw from the
 * current counts. The list key joins type and key, which keeps a header and a size row apart even
 * if their keys are equal.
 */
const Row = observer(function Row({ row, ...props }: Props & { row: DeliveryRow }) {
  if (row.type === 'header') return <DeliveryHeaderItemV2 {...props} spuId={row.data.spuId} />;
  // A row whose line can't be found any more draws nothing.
  const sku = props.counts.skuOf(row.data);
  return sku ? <DeliverySizeItemV2 counts={props.counts} sku={sku} /> : null;
});

/** A style: how much of it is open and counted, and its colours. */
const DeliveryHeaderItemV2 = observer(function DeliveryHeaderItemV2(
  props: Props & { spuId: string },
) {
  const { counts, spuId, openTitle, nowTitle } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // A style missing from the map gives an empty list here, and the check on the template below
  // then draws nothing.
  const skus = [...(counts.orgSPUsMap.get(spuId)?.values() ?? [])];
  // Name, code, picture and shop flag are taken from the first SKU and stand for the whole style.
  const [template] = skus;
  if (!template) return null;
  // This drives the arrow, aria-expanded, and whether the colours and column titles are mounted.
  // The size rows are not drawn here; they come as list rows of their own.
  const isOpen = counts.deliverExpandSPUs.has(spuId);
  // Asked without a colour, unlike in the colour buttons below. With 3 counted and 10 open the
  // line shows 3 / 10, and the button clears the style through fill(spuId, false).
  const num = counts.countOfStyle(spuId);
  const open = plus(0, ...skus.map(openNum));
  const { dresName, dresCode, shopSpuFlag } = template;
  return (
    <View style={styles.style}>
      <RowWithButtons style={styles.head} onPress={() => counts.toggle(spuId)}>
        <GoodsKZImageView
          name={dresName}
          source={goodsPicture(template, PICTURE).source}
          shopSpuFlag={shopSpuFlag}
          style={styles.picture}
        />
        <RowTitle style={styles.main} aria-expanded={isOpen} onPress={() => counts.toggle(spuId)}>
          <Text style={styles.name} numberOfLines={1}>
            {dresName}
          </Text>
          <Text style={styles.note}>{dresCode}</Text>
          <Text style={styles.note}>
            {`${t(nowTitle)} `}
            <Text style={styles.num}>{num}</Text>
            {` / ${t(openTitle)} ${open}`}
          </Text>
        </RowTitle>
        <TouchableOpacity
          style={styles.all}
          accessibilityRole="button"
          onPress={() => counts.fill(spuId, !num)}
        >
          <Text style={styles.link}>{t(num ? 'clear' : 'selectAll')}</Text>
        </TouchableOpacity>
        <IconFont
          name="ic_arrow_10"
          size={10}
          color={colors.qk_tertiaryInfoColor}
          style={isOpen ? styles.up : styles.down}
        />
      </RowWithButtons>
      {isOpen ? (
        <>
          <DeliveryColorItemV2 counts={counts} spuId={spuId} skus={skus} />
          <DeliverySizeItemHeader openTitle={openTitle} nowTitle={nowTitle} />
        </>
      ) : null}
    </View>
  );
});

interface ColorProps {
  counts: DeliveryCounts;
  spuId: string;
  skus: OrderLine[];
}

const DeliveryColorItemV2 = observer(function DeliveryColorItemV2(props: ColorProps) {
  const { counts, spuId, skus } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // A Map keeps one entry per colorId, in the order of first appearance. Red S, red M and blue S
  // give two buttons, red and blue. If the SKUs of a colour had different captions, the last one
  // would be shown.
  const colorsOfStyle = new Map(skus.map((sku) => [sku.colorId, sku.vxCaption?.colorId]));
  return (
    <View style={styles.colors}>
      {Array.from(colorsOfStyle, ([colorId, name]) => {
        // The chosen colours are looked up as strings, because a Set treats 7 and '7' as
        // different. A style with no set yet gives undefined, which aria-checked turns into false.
        const isChosen = counts.deliverSelColors.get(spuId)?.has(String(colorId));
        // A count of 0 becomes an empty string and is trimmed away, so a button reads "Red" at 0
        // and "Red 3" at 3. Without a colour name it shows the name of the first spec.
        const num = counts.countOfStyle(spuId, colorId);
        return (
          <Touchable
            key={colorId}
            hitSlop={4}
            style={[styles.color, isChosen && styles.chosen]}
            accessibilityRole="radio"
            aria-checked={Boolean(isChosen)}
            onPress={() => counts.selectColor(spuId, colorId)}
          >
            <Text style={isChosen ? styles.link : styles.colorName}>
              {[name || stores.commonStore.spec1.name, num || ''].join(' ').trim()}
            </Text>
          </Touchable>
        );
      })}
    </View>
  );
});

/**
 * Uses the same size, cell and entry styles as the size rows, so a width changed there moves
 * titles and values together.
 */
function DeliverySizeItemHeader({ openTitle, nowTitle }: Pick<Props, 'openTitle' | 'nowTitle'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.titles}>
      <Text style={[styles.note, styles.size]}>{stores.commonStore.spec2.name}</Text>
      <Text style={[styles.note, styles.cell]}>{t('stockNow')}</Text>
      <Text style={[styles.note, styles.cell]}>{t(openTitle)}</Text>
      <Text style={[styles.note, styles.entry]}>{t(nowTitle)}</Text>
    </View>
  );
}

/**
 * Stock is looked up by goodsKeyOf and shows 0 where the map has no entry, while the count goes by
 * countKeyOf. The limit is handed to the Stepper; a typed number goes to counts.setNum as it is.
 */
const DeliverySizeItemV2 = observer(function DeliverySizeItemV2({
  counts,
  sku,
}: {
  counts: DeliveryCounts;
  sku: OrderLine;
}) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const num = counts.countOf(countKeyOf(sku));
  // The caption's colorId is the text shown for the colour, unlike sku.colorId, which serves as a
  // key. A line without a caption falls back to empty strings.
  const { sizeId = '', colorId: color = '' } = sku.vxCaption ?? {};
  const size = isGiftLine(sku) ? `${sizeId} (${t('gift')})` : sizeId;
  // Empty parts are dropped before joining, so code A1 without a colour in size M gives "A1 M"
  // with a single space.
  const title = [sku.dresCode, color, size].filter(Boolean).join(' ');

  // Reads the count anew instead of using num from the last render. If 2 is drawn and 5 has just
  // been typed, the step starts from 5.
  function step(by: number) {
    try {
      // What was being typed has just been taken over, and isn't drawn yet.
      counts.setNum(sku, stepped(counts.countOf(countKeyOf(sku)), by));
    } catch (error) {
      // An error thrown by stepped or setNum is shown to the user here instead of escaping into
      // the Stepper's press.
      showError(error);
    }
  }

  return (
    <View style={styles.row}>
      <Text style={[styles.sizeName, styles.size]}>{size}</Text>
      <Text style={[styles.value, styles.cell]}>
        {counts.inventoryMap.get(goodsKeyOf(sku)) ?? 0}
      </Text>
      <Text style={[styles.value, styles.cell]}>{openNum(sku)}</Text>
      <View style={[styles.entry, styles.fields]}>
        <NumberField
          title={title}
          value={num}
          unit={sku.vxCaption?.unit}
          emptyToZero
          style={styles.field}
          onChange={(value) => counts.setNum(sku, value)}
        />
        <Stepper title={title} num={num} maxNum={counts.limitOf(sku)} onValueChange={step} />
      </View>
    </View>
  );
});

/**
 * The columns beside the size have fixed widths: two cells of 66 plus a margin of 6, and an entry
 * of 150, make 294. On a screen 390 wide, less 24 of padding, 72 is left for the size. Inside the
 * entry, the field's 52 and the gap of 8 leave 90 for the Stepper.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    list: { flex: 1 },
    style: { marginTop: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    whole: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 12 },
    head: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 12 },
    picture: { width: PICTURE, height: PICTURE, borderRadius: 8 },
    main: { flex: 1, gap: 4 },
    name: text.value,
    note: text.note,
    num: { ...text.value, fontWeight: '600' },
    all: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
    link: text.link,
    up: { transform: [{ rotate: '-90deg' }] },
    down: { transform: [{ rotate: '90deg' }] },
    colors: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingHorizontal: 12 },
    color: {
      minHeight: 36,
      justifyContent: 'center',
      paddingHorizontal: 12,
      borderRadius: 18,
      borderWidth: 1,
      borderColor: colors.qk_primaryBorderColor,
    },
    chosen: { borderColor: colors.qk_primaryColor },
    colorName: text.body,
    titles: { flexDirection: 'row', paddingTop: 12, paddingBottom: 4, paddingHorizontal: 12 },
    size: { flex: 1 },
    sizeName: text.body,
    cell: { width: 66, marginLeft: 6, textAlign: 'right' },
    value: text.body,
    entry: { width: 150, textAlign: 'center' },
    row: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    fields: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', gap: 8 },
    field: { width: 52 },
  });
}
