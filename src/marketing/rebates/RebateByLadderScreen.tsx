import { observer } from 'mobx-react-lite';
import { useCallback } from 'react';
import { StyleSheet, Text } from 'react-native';
import { afterEditing } from '../../components/form/endEditing';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { LadderItem } from './LadderItem';
import { RebateEditPage } from './RebateEditPage';
import { RebateRulesStoreProvider, useRebateRulesStore } from './RebateRulesStoreProvider';
import { MOST_STEPS } from './rebateFault';
import { ExecType } from './rebateRule';

export const RebateByLadderScreen = (props: ScreenProps) => (
  <RebateRulesStoreProvider>
    <RebateByLadder {...props} />
  </RebateRulesStoreProvider>
);

/** From some amounts on, so much money comes back. */
const RebateByLadder = observer(function RebateByLadder(props: ScreenProps) {
  const { rebateMoneyStore: store } = useRebateRulesStore();
  const styles = withPropsStyles(useTheme(), getStyles);
  // What was typed last belongs to the step that has its place until then.
  const remove = useCallback(
    (index: number) => afterEditing(() => store.removeStep(index)),
    [store],
  );
  const { length } = store.steps;
  return (
    <RebateEditPage
      {...props}
      execType={ExecType.ByLadder}
      title={t('byLadderRule')}
      tips={t('ladderTips', { count: MOST_STEPS })}
    >
      {store.steps.map((_step, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a step is told by its place
        <LadderItem key={index} index={index} onRemove={length > 1 ? remove : undefined} />
      ))}
      {length < MOST_STEPS ? (
        <Touchable style={styles.add} accessibilityRole="button" onPress={() => store.addStep()}>
          <Text style={styles.addText}>{`+ ${t('addNextActivityRule')}`}</Text>
        </Touchable>
      ) : null}
    </RebateEditPage>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    add: {
      height: 50,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    addText: texts(theme).link,
  });
}
