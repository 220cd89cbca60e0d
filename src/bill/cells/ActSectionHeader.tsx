/*
 * Draws the row above the goods of a promotion: its name, a text on how it stands, and a switch.
 * The row keeps no state of its own. Whether the promotion is off comes in as actDisable, and the
 * switch only reports to onStateChanged, so the parent has to pass the new value back down.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { LabelledSwitch } from '../../components/form/LabelledSwitch';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { Activity, MatchedActivity } from '../../core/Activity';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';

interface Props {
  act: Activity;
  /** How far the bill reaches the promotion. */
  matchAct?: MatchedActivity;
  actDisable: boolean;
  /**
   * Gets the new position of the switch, true for on: the opposite sense of actDisable.
   */
  onStateChanged: (isOn: boolean) => void;
}

/** The head of the goods that fall under a promotion, with the switch that takes it off the bill. */
export const ActSectionHeader = observer(function ActSectionHeader(props: Props) {
  const { act, matchAct, actDisable, onStateChanged } = props;
  const styles = withPropsStyles(useTheme(), getStyles);

  // Being off goes first: a promotion that was reached but is switched off shows no saving.
  // Without matchAct it counts as not reached.
  const isReached = !actDisable && matchAct?.reachedAct;
  const money = moneyText(matchAct?.actMoney ?? 0);
  return (
    <View style={styles.row}>
      <LabelledSwitch
        style={styles.words}
        value={!actDisable}
        accessibilityLabel={act.actName}
        onValueChange={onStateChanged}
      >
        <Text style={[styles.name, actDisable && styles.off]} numberOfLines={1}>
          {act.actName}
        </Text>
        <Text style={[styles.state, isReached && styles.reached]}>
          {isReached
            ? t('promotionSaves', { money })
            : t(actDisable ? 'promotionOff' : 'notReached')}
        </Text>
      </LabelledSwitch>
    </View>
  );
});

/**
 * `off` and `reached` hold just a colour. They stand last in their style arrays, so that they win
 * over the colour of the name or the state.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      marginTop: 8,
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    words: { flex: 1, minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 8 },
    name: { ...text.body, flex: 1, fontWeight: '600', color: colors.qk_primaryInfoColor },
    off: { color: colors.qk_tertiaryInfoColor },
    state: text.note,
    reached: { color: colors.qk_redColor },
  });
}
