import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { FormRadioCell } from '../../components/form/FormRadioCell';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ActivityEditStore } from './ActivityEditStore';
import { type ActivityRule, ActivityType } from './activityRule';
import { RuleRow } from './RuleRow';
import { mostSteps } from './stepFault';
import { stepWords, takesPart } from './stepText';
import { whatAddsUp } from './whatAddsUp';

interface Props {
  store: ActivityEditStore;
  changeRule: (type: Parameters<ActivityEditStore['setRuleType']>[0]) => void;
  /** The rows of the steps, by their keys. */
  rows: Map<string, View | null>;
}

/** What an activity takes off, step by step. */
export const ActivityRules = observer(function ActivityRules({ store, changeRule, rows }: Props) {
  const { kind, canEdit, isLadder, condition, perform } = store;
  const styles = withPropsStyles(useTheme(), getStyles);
  const isFullReduction = kind.type === ActivityType.fullReduction;
  // Without its steps: typing in one redraws no other.
  const rule: ActivityRule = { isLadder, condition, perform, steps: [] };
  const words = stepWords(kind.type, rule);
  const hasModes = !(isFullReduction && perform === 'discount');
  const note = isLadder ? kind.ladderNote : kind.loopNote;
  return (
    <>
      <View style={styles.gap} />
      {isFullReduction ? (
        <FormRadioCell
          title={t('offerKind')}
          disable={!canEdit}
          selectedItem={store.perform}
          options={[
            { key: 'money', title: t('moneyOff') },
            { key: 'discount', title: t('byDiscount') },
          ]}
          onValueChanged={(perform) => {
            if (perform !== store.perform) changeRule({ perform, isLadder: true });
          }}
        />
      ) : null}
      {hasModes ? (
        <FormRadioCell
          title={t('activityRule')}
          disable={!canEdit}
          selectedItem={store.isLadder ? 'ladder' : 'loop'}
          options={[
            { key: 'ladder', title: t('ladder') },
            { key: 'loop', title: t('loop') },
          ]}
          onValueChanged={(mode) => {
            const isLadder = mode === 'ladder';
            if (isLadder !== store.isLadder) changeRule({ isLadder });
          }}
        />
      ) : null}
      {store.ruleItems.map((item) => (
        <RuleRow
          key={item.key}
          store={store}
          item={item}
          words={words}
          isPart={takesPart(kind.type, rule)}
          canRemove={store.ruleItems.length > 1}
          ref={(row) => {
            rows.set(item.key, row);
          }}
        />
      ))}
      {store.mayAddStep ? (
        <Touchable
          style={styles.addStep}
          accessibilityRole="button"
          onPress={() => store.addStep()}
        >
          <Text style={styles.addStepText}>{`+ ${t('addNextActivityRule')}`}</Text>
        </Touchable>
      ) : null}
      <Text style={styles.note}>
        {[note && t(note, { count: mostSteps(kind.type) }), t(whatAddsUp(kind.type))]
          .filter(Boolean)
          .join('\n')}
      </Text>
    </>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    gap: { height: 10 },
    addStep: {
      height: 50,
      alignItems: 'center',
      justifyContent: 'center',
      marginTop: 1,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    addStepText: text.link,
    note: {
      ...text.note,
      marginVertical: 16,
      marginHorizontal: 16,
    },
  });
}
