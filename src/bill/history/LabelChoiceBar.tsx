import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { CheckBoxText } from '../../components/form/CheckBoxText';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { counted } from '../../core/texts/punctuation';

interface Props {
  count: number;
  isAllChosen: boolean;
  onToggleAll: () => void;
  onPrint: () => void;
}

/** Below a list of purchases while some are chosen to print labels for their goods. */
export function LabelChoiceBar({ count, isAllChosen, onToggleAll, onPrint }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.bar, { paddingBottom: bottom + 6 }]}>
      <CheckBoxText text={t('selectAll')} value={isAllChosen} onValueChange={onToggleAll} />
      <ConfirmButton
        style={styles.print}
        text={t('printTags') + counted(count)}
        onClick={onPrint}
      />
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
      paddingTop: 6,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    print: { minWidth: 140, paddingHorizontal: 16 },
  });
}
