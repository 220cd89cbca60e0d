import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';

interface Props {
  isSelectedAll: boolean;
  selectedNum: number;
  onToggle: () => void;
  onEdit: () => void;
}

/** Below a list in which many are ticked. */
export function SelectFooter({ isSelectedAll, selectedNum, onToggle, onEdit }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.bar, { paddingBottom: 8 + bottom }]}>
      <Touchable
        hitSlop={10}
        style={styles.all}
        accessibilityRole="checkbox"
        aria-checked={isSelectedAll}
        onPress={onToggle}
      >
        <IconFont
          name={isSelectedAll ? 'ic_checkbox_sel' : 'ic_checkbox_nor'}
          size={20}
          color={isSelectedAll ? '#FF584D' : '#C8C8C8'}
        />
        <Text style={styles.text}>{t('selectAll')}</Text>
      </Touchable>
      <Text style={styles.text}>{`${t('selected')}: ${selectedNum}`}</Text>
      <ConfirmButton style={styles.button} text={t('batchOperations')} onClick={onEdit} />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 16,
      paddingHorizontal: 16,
      paddingTop: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    all: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    text: { ...texts(theme).body, color: colors.qk_primaryInfoColor },
    button: { marginLeft: 'auto', height: 40, paddingHorizontal: 20, borderRadius: 20 },
  });
}
