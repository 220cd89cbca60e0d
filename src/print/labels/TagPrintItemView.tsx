import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { Stepper } from '../../components/form/Stepper';
import { Tick } from '../../components/icons/Tick';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { variantText } from '../../core/texts/variantText';
import type { GoodsItem } from '../../db/GoodsItem';
import { type ChosenLabels, MOST_LABELS } from './ChosenLabels';

const PICTURE_SIZE = 90;
const ROW_HEIGHT = 110;

interface Props {
  row: GoodsItem;
  chosen: ChosenLabels;
}

/** One colour and size; once it is chosen, with the number of its labels. */
export const TagPrintItemView = observer(function TagPrintItemView({ row, chosen }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const num = chosen.numberOf(row);
  const isChosen = num !== undefined;
  const [cover] = row.docId?.split(',') ?? [];
  const name = [row.name, row.colorName, row.sizeName].filter(Boolean).join(' ');
  const stockNum = chosen.stock.of(row);
  return (
    <View style={styles.cell}>
      <TouchableOpacity
        style={styles.row}
        accessibilityRole="checkbox"
        accessibilityLabel={name}
        aria-checked={isChosen}
        onPress={() => chosen.togglePrintItem(row)}
      >
        <Tick isOn={isChosen} />
        <KZImageView
          name={row.name}
          style={styles.picture}
          source={getUrlFromAllByHeight.docURLWithWH(cover, PICTURE_SIZE, PICTURE_SIZE)}
          userInteractionEnabled={false}
        />
        <View style={styles.texts}>
          <Text style={styles.name} numberOfLines={1}>
            {row.name}
          </Text>
          <Text style={styles.note} numberOfLines={1}>
            {row.code}
          </Text>
          <Text style={styles.spec} numberOfLines={1}>
            {variantText(row.colorName, row.sizeName)}
          </Text>
          <View style={styles.figures}>
            <Text style={row.barcode ? styles.note : styles.lacking}>
              {row.barcode || t('noBarcodeYet')}
            </Text>
            {stockNum === undefined ? null : (
              <Text style={styles.note}>{`${t('inventory')} ${stockNum}`}</Text>
            )}
          </View>
        </View>
      </TouchableOpacity>
      {isChosen ? (
        <View style={styles.count}>
          <Text style={styles.countTitle}>{t('labelCount')}</Text>
          <Stepper
            style={styles.stepper}
            title={name}
            num={num}
            maxNum={MOST_LABELS}
            onValueChange={(step) => chosen.changeNumber(row, (before) => before + step)}
          />
          <View style={styles.field}>
            <NumberField
              title={`${name} ${t('labelCount')}`}
              value={num}
              onlyInteger
              onChange={(value) => chosen.changeNumber(row, () => value)}
            />
          </View>
        </View>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    cell: { backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      height: ROW_HEIGHT,
      paddingHorizontal: 15,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
    },
    picture: { width: PICTURE_SIZE, height: PICTURE_SIZE, borderRadius: 7 },
    texts: { flex: 1, height: PICTURE_SIZE, justifyContent: 'space-between' },
    name: text.value,
    note: text.note,
    spec: text.body,
    lacking: { ...text.note, color: colors.qk_primaryColor },
    figures: { flexDirection: 'row', justifyContent: 'space-between', gap: 8 },
    count: {
      height: 44,
      paddingHorizontal: 15,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'flex-end',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    countTitle: { ...text.body, flex: 1 },
    stepper: {},
    field: { width: 56, marginLeft: 12 },
  });
}
