import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ImageButton } from '../../components/form/ImageButton';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { StepField } from './StepField';

interface Props {
  index: number;
  onRemove?: (index: number) => void;
}

/** One step of a ladder. Its fields observe their own numbers: typing in one draws no other step. */
export const LadderItem = memo(function LadderItem({ index, onRemove }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.item}>
      <View style={styles.header}>
        <Text style={styles.number}>{t('ladderNumber', { num: index + 1 })}</Text>
        {onRemove ? (
          <ImageButton
            iconView={<IconFont name="ic_delete" size={18} color={colors.qk_tertiaryInfoColor} />}
            accessibilityLabel={`${t('delete')} ${index + 1}`}
            hitSlop={{ top: 10, bottom: 10, left: 10, right: 10 }}
            onPress={() => onRemove(index)}
          />
        ) : null}
      </View>
      <StepField index={index} field="num" title={t('rebateFromAmount')} />
      <StepField index={index} field="value" title={t('rebateMoney')} />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    item: { marginBottom: 10 },
    header: {
      height: 40,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 20,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    number: { ...texts(theme).note, fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
