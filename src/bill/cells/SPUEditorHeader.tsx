import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { moneyText } from '../../core/texts/moneyText';
import { inUnits } from '../../core/texts/unitText';
import type { SPUItem } from '../editor/SPUItem';
import { BillEditorRow } from './BillEditorRow';
import { type LineMark, LineMarks } from './LineMarks';

interface Props {
  item: SPUItem;
  marks: readonly LineMark[];
  showPrice: boolean;
  backgroundColor?: string;
  providerName?: string;
  onPress?: () => void;
  onDelete: () => void;
}

/** The head of a style, above its colours and sizes. */
export const SPUEditorHeader = observer(function SPUEditorHeader(props: Props) {
  const { item, marks, showPrice, backgroundColor, providerName, onPress, onDelete } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { docId, name, code } = item.goodsItem;
  const [picture] = docId.split(',');
  return (
    <BillEditorRow
      testID="bill-style"
      style={styles.row}
      backgroundColor={backgroundColor}
      onPress={onPress}
      onDelete={onDelete}
    >
      <KZImageView
        name={name}
        style={styles.picture}
        source={getUrlFromAllByHeight.docURL(picture)}
        userInteractionEnabled={false}
      />
      <View style={styles.goods}>
        <View style={styles.titleLine}>
          <Text style={styles.name} numberOfLines={1}>
            {name}
          </Text>
          <LineMarks marks={marks} />
        </View>
        <Text style={styles.code} numberOfLines={1}>
          {[code, providerName].filter(Boolean).join(' · ')}
        </Text>
      </View>
      <View style={styles.figures}>
        {showPrice ? <Text style={styles.amount}>{moneyText(item.totalMoney)}</Text> : null}
        <Text style={styles.code}>{inUnits(item.totalNum, item.unitName)}</Text>
      </View>
    </BillEditorRow>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 62,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 16,
      paddingVertical: 8,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: 46, height: 46, borderRadius: 6 },
    goods: { flex: 1, gap: 3 },
    titleLine: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    name: { ...text.value, flexShrink: 1, fontWeight: '500' },
    code: text.note,
    figures: { alignItems: 'flex-end', gap: 3 },
    amount: text.heading,
  });
}
