import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { NewbieTaskWrapper } from '../../../components/guide/newbie/NewbieTaskWrapper';
import type { ShownStep } from '../../../components/guide/newbie/newbieTaskSteps';
import { BigAccountIcon } from '../../../components/icons/AccountIcon';
import type { AccountIconType } from '../../../components/icons/AccountIcons';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';

interface Props {
  iconType: AccountIconType;
  title: string;
  isCurrent: boolean;
  isClosed?: boolean;
  taskStepKey?: ShownStep;
  onPress: () => void;
}

/** A place for money, to be chosen out of several. */
export function PaymentCell(props: Props) {
  const { iconType, title, isCurrent, isClosed, taskStepKey, onPress } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <NewbieTaskWrapper taskStepKey={taskStepKey} style={styles.place}>
      <TouchableOpacity
        style={[styles.cell, isCurrent && styles.current, isClosed && styles.closed]}
        accessibilityRole="button"
        aria-selected={isCurrent}
        aria-pressed={isCurrent}
        disabled={isClosed}
        onPress={onPress}
      >
        <BigAccountIcon iconType={iconType} />
        <Text style={styles.title} numberOfLines={2}>
          {title}
        </Text>
      </TouchableOpacity>
    </NewbieTaskWrapper>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    place: { width: '25%' },
    cell: {
      height: 100,
      alignItems: 'center',
      justifyContent: 'flex-start',
      paddingTop: 14,
      gap: 8,
      paddingHorizontal: 6,
      borderWidth: 1,
      borderColor: 'transparent',
    },
    current: {
      borderRadius: 8,
      borderColor: colors.qk_primaryColor,
      backgroundColor: `${colors.qk_primaryColor}22`,
    },
    closed: { opacity: 0.5 },
    title: { ...texts(theme).note, textAlign: 'center', color: colors.qk_primaryInfoColor },
  });
}
