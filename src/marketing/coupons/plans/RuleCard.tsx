import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import type { IconName } from '../../../components/icons/IconFontSet';
import { WithTextIcon } from '../../../components/icons/WithTextIcon';
import { StatusTag } from '../../../components/list/StatusTag';
import {
  type Gradient,
  GradientColors,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { getAutoCouponsStatusProps } from './getAutoCouponsStatusProps';

interface Props {
  title: string;
  tip: string;
  /** The state of the rule. */
  flag?: number;
  /** It would give a coupon that was stopped, or is over. */
  hasEndedCoupon?: boolean;
  icon?: IconName;
  color?: Gradient;
  onPress: () => void;
}

/** A rule by which customers get coupons, with what it does and whether it is in force. */
export function RuleCard({ title, tip, flag, hasEndedCoupon, onPress, ...props }: Props) {
  const { icon = 'youhuiquanfafang-xiaofeisongquan', color = GradientColors.purple } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable style={styles.card} accessibilityRole="button" onPress={onPress}>
      <WithTextIcon name={icon} backgroundColor={color} viewSize={52} />
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text style={styles.title}>{title}</Text>
          <StatusTag {...getAutoCouponsStatusProps(flag, hasEndedCoupon)} />
        </View>
        <Text style={styles.tip}>{tip}</Text>
      </View>
      <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 14,
      padding: 16,
      borderRadius: 10,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 6 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    title: { ...text.heading, flexShrink: 1 },
    tip: text.note,
  });
}
