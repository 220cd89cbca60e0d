import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { PagedList } from '../../components/list/PagedList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { mentionError } from '../../components/popup/mentionError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { BuyLine } from '../../goods/GoodsApi';
import type { BuyRecord, GoodBuyRecordsBaseStore } from './GoodBuyRecordsBaseStore';

/** The earlier bills of a style, by day. */
export const BuyRecordList = observer(function BuyRecordList(props: {
  store: GoodBuyRecordsBaseStore;
}) {
  const { store } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <PagedList
      store={store}
      style={styles.list}
      sections={store.sections}
      ItemSeparatorComponent={undefined}
      renderSectionHeader={({ section }) => (
        <View style={styles.header}>
          <SeparatorLine />
          <Text style={styles.day}>{section.title}</Text>
        </View>
      )}
      renderItem={({ item }) => <Record record={item} store={store} />}
    />
  );
});

interface RecordProps {
  record: BuyRecord;
  store: GoodBuyRecordsBaseStore;
}

const Record = observer(function Record({ record, store }: RecordProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { billNo, isExpand, details } = record;

  function toggle() {
    store.updateItem(record, !isExpand).catch(mentionError);
  }

  return (
    <View>
      <SeparatorLine height={0.5} />
      <View style={styles.record}>
        <View style={styles.texts}>
          <Text style={styles.billNo} numberOfLines={1}>
            {t('billNo') + t('colon') + billNo}
          </Text>
          {store.getTextItems(record).map((text) => (
            <Text key={text} style={styles.half} numberOfLines={1}>
              {text}
            </Text>
          ))}
        </View>
        <Touchable
          hitSlop={10}
          accessibilityRole="button"
          accessibilityLabel={billNo}
          aria-expanded={isExpand}
          onPress={toggle}
        >
          <IconFont
            name={isExpand ? 'ic_arrow_10_up' : 'ic_arrow_10_down'}
            size={16}
            color={colors.qk_tertiaryInfoColor}
          />
        </Touchable>
      </View>
      {isExpand
        ? details.map((line, index) => (
            <Line
              // biome-ignore lint/suspicious/noArrayIndexKey: a line is known by its place
              key={index}
              line={line}
              isFirstOfColor={
                details.findIndex(({ colorId }) => colorId === line.colorId) === index
              }
              price={store.getSkuPriceDesc(line)}
            />
          ))
        : null}
    </View>
  );
});

interface LineProps {
  line: BuyLine;
  isFirstOfColor: boolean;
  price: string;
}

function Line({ line: { vxCaption }, isFirstOfColor, price }: LineProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View>
      <SeparatorLine />
      <View style={styles.line}>
        <View style={styles.color}>
          {isFirstOfColor ? (
            <>
              <View style={styles.dot} />
              <Text style={styles.text} numberOfLines={1}>
                {vxCaption?.colorId}
              </Text>
            </>
          ) : null}
        </View>
        <Text style={styles.size} numberOfLines={1}>
          {vxCaption?.sizeId}
        </Text>
        <Text style={styles.price} numberOfLines={1}>
          {price}
        </Text>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const roles = texts(theme);
  const text = roles.body;
  return StyleSheet.create({
    list: { flex: 1 },
    text,
    header: { backgroundColor: colors.qk_popupPrimaryBackgroundColor },
    day: { ...roles.link, height: 43, lineHeight: 43, paddingHorizontal: 16, fontWeight: '600' },
    record: { flexDirection: 'row', alignItems: 'center', padding: 16, gap: 12 },
    texts: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', rowGap: 6 },
    billNo: { ...roles.heading, width: '100%' },
    half: { ...text, width: '50%', paddingRight: 8 },
    line: { height: 41, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
    color: { width: '25%', flexDirection: 'row', alignItems: 'center', gap: 6 },
    dot: {
      width: 7,
      height: 7,
      borderRadius: 3.5,
      backgroundColor: colors.qk_secondaryButtonBorderColor,
    },
    size: { ...text, width: '25%' },
    price: {
      ...text,
      flex: 1,
      textAlign: 'right',
      fontWeight: '600',
      color: colors.qk_primaryInfoColor,
    },
  });
}
