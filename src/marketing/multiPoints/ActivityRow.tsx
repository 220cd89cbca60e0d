import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { StatusTag } from '../../components/list/StatusTag';
import { SwipeRow } from '../../components/list/SwipeRow';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { writtenDays } from '../../core/texts/writtenDay';
import { ActivityState, type MultiPointsActivity } from './multiPointsApi';

interface Props {
  activity: MultiPointsActivity;
  onPress: () => void;
  onCopy: () => void;
  onStop: () => void;
}

export function ActivityRow({ activity, onPress, onCopy, onStop }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { actName, ruleValue, startDate, endDate, flag } = activity;
  const hasEnded = flag === ActivityState.ended;
  const copy = { text: t('copyActivity'), isSafe: true, onPress: onCopy };
  const stop = { text: t('endActivity'), onPress: onStop };
  return (
    <SwipeRow rightActions={hasEnded ? [copy] : [copy, stop]}>
      <Touchable style={styles.row} accessibilityRole="button" onPress={onPress}>
        <View style={styles.texts}>
          <Text style={styles.name} numberOfLines={2}>
            {actName}
          </Text>
          <Text style={styles.period}>{writtenDays(startDate, endDate)}</Text>
        </View>
        <StatusTag
          text={t('timesPoints', { times: ruleValue })}
          status={hasEnded ? 'default' : 'orange'}
        />
      </Touchable>
    </SwipeRow>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 68,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 6 },
    name: text.name,
    period: text.note,
  });
}
