import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { EmptyView } from '../../components/list/EmptyView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { captureSession } from '../../core/loading/captureSession';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { shortFigure } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { pointsUnit } from './pointsUnit';
import { ScoreGroup, ScoreRatio, ScoreValue } from './ScoreControls';
import { ScoreRuleSettingsStore } from './ScoreRuleSettingsStore';
import { getScoreGrades, getScoreMode, RuleLimitType, storedLimits } from './ScoreRuleTypes';
import type { ScoreStore } from './ScoreStore';
import { canEditScoreRules } from './scorePermission';

interface Props extends Pick<ScreenProps, 'navigation'> {
  store: ScoreStore;
}

function limitTexts() {
  const { salesMoneyLimit, scoreDeductionLimit } = storedLimits();
  const { lowerLimit } = salesMoneyLimit;
  const { limit, rate, upperLimit } = scoreDeductionLimit;
  const lower =
    salesMoneyLimit.limit === RuleLimitType.UNLIMITED
      ? t('scoreNoLowerLimit')
      : t('scoreLowerLimit', { money: moneyText(Number(lowerLimit)) });
  if (limit === RuleLimitType.RATE)
    return [lower, t('scoreRateLimit', { rate: shortFigure(rate) })];
  if (limit === RuleLimitType.UpperLimit) {
    return [lower, t('scoreUpperLimit', { money: moneyText(Number(upperLimit)) })];
  }
  return [lower, t('scoreNoUpperLimit')];
}

/** How many points pay how much of a sale. */
export const ScoreDeductionScreen = observer(function ScoreDeductionScreen(props: Props) {
  const { store, navigation } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [settings] = useState(() => new ScoreRuleSettingsStore(store));
  const { curMoneyUnit } = stores.commonStore;

  useEffect(() => {
    const load = () => store.fetchDeductionRule().catch(() => undefined);
    load();
    return navigation.addListener('focus', load);
  }, [store, navigation]);

  async function toggle(earn: boolean) {
    if (!canEditScoreRules() || !store.deductionReady || store.savingScoreSettings) return;
    const isSameSession = captureSession();
    try {
      await settings.saveDeductionEarn(earn);
      if (isSameSession()) Toast.success(t('saveSuccess'));
    } catch (error) {
      const message = (error as Error).message || t('scoreCleanupActionFailed');
      if (isSameSession()) AppAlert.alert(t('hint'), message);
    }
  }

  function edit() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.score.edit)) return;
    navigation.navigate('ScoreDeductionEditScreen', { store });
  }

  if (store.deductionLoadError) {
    const load = () => store.fetchDeductionRule().catch(() => undefined);
    return <EmptyView desc={store.deductionLoadError} containReload onReloadHandler={load} />;
  }
  const hasSteps = getScoreMode() === '1';
  const rules = hasSteps ? getScoreGrades() : [...store.rules.values()];
  return (
    <ScrollView contentContainerStyle={styles.content}>
      {rules.map(({ money, score }, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: steps are told by their place
        <ScoreGroup key={position}>
          {hasSteps ? (
            <Text style={styles.caption}>{t('scoreStep', { num: position + 1 })}</Text>
          ) : null}
          <ScoreRatio
            centered
            leftTitle={t('everyTimeCustUse')}
            rightTitle={t('scoreRulesDeductibleAmount')}
            left={<ScoreValue centered value={score || 0} unit={pointsUnit(score)} />}
            right={<ScoreValue centered value={money || 0} unit={curMoneyUnit} />}
          />
        </ScoreGroup>
      ))}
      {hasSteps
        ? null
        : limitTexts().map((text) => (
            <Text key={text} style={styles.limit}>
              {text}
            </Text>
          ))}
      <FormFooter
        text={t('edit')}
        disabled={!store.deductionReady || stores.commonStore.useChainScore}
        onClick={edit}
      />
      {stores.commonStore.useChainScore ? (
        <Text style={styles.limit}>{t('scoreOfChain')}</Text>
      ) : null}
      <SeparatorLine height={10} transparent />
      <FormSwitchCell
        title={t('scoreDeductionEarns')}
        hintMessage={t('scoreDeductionEarnsTip')}
        value={Number(store.scoreDeductionCalculateSetting?.scoreCount) === 0}
        readOnly={!canEditScoreRules() || !store.deductionReady}
        onValueChange={toggle}
      />
    </ScrollView>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    content: { paddingBottom: 30 },
    caption: text.note,
    limit: { ...text.note, marginHorizontal: 26, marginTop: 10 },
  });
}
