import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../components/form/keyboardOffset';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { EmptyView } from '../../components/list/EmptyView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { BusinessParamKeys } from '../../core/parameters/BusinessParamKeys';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AdvancedAlert } from './AdvancedAlert';
import { clearingDayText } from './clearingDayText';
import { DiscountNoScoreItem } from './DiscountNoScoreItem';
import { pointsUnit } from './pointsUnit';
import { ScoreCleanupSvc } from './ScoreCleanupSvc';
import { ScoreGroup, ScoreRatio, ScoreValue } from './ScoreControls';
import { ScoreRuleSettingsStore } from './ScoreRuleSettingsStore';
import { ScoreKind } from './ScoreRuleTypes';
import type { ScoreStore } from './ScoreStore';
import { canEditScoreRules } from './scorePermission';

interface Props extends Pick<ScreenProps, 'navigation'> {
  store: ScoreStore;
}

const ROUNDING = ['notRound', 'roundDown', 'roundUp', 'round'] as const;

async function expiryHint() {
  const { months, flag } = await ScoreCleanupSvc.loadCleanupConfig('expiry');
  if (!(Number(months) > 0)) return t('notSet');
  return flag === 1
    ? `${t('scoreExpireEntryAutoMonthlyHint')}\n${t('scoreExpireEntryPeriodHint', { count: months })}`
    : t('scoreExpireEntryManualHint');
}

/** By what customers earn points, how these are rounded, and when they go again. */
export const ScoreScreen = observer(function ScoreScreen({ store, navigation }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [settings] = useState(() => new ScoreRuleSettingsStore(store));
  const [isReady, setReady] = useState(false);
  const [failure, setFailure] = useState('');
  const [expiry, setExpiry] = useState('');
  const loads = useRef(0);
  const { commonStore, userStore } = stores;
  const { useScore, curMoneyUnit, useChainScore } = commonStore;

  const load = useCallback(async () => {
    loads.current += 1;
    const number = loads.current;
    const isNewest = () => number === loads.current;
    setReady(false);
    expiryHint()
      .catch(() => t('scoreExpireLoadFailed'))
      .then((hint) => isNewest() && setExpiry(hint));
    try {
      await store.load({ silent: true });
      if (!isNewest()) return;
      setFailure(store.failedEarnRule ? t('scoreEarnRuleFailed') : '');
      setReady(!store.failedEarnRule);
    } catch (error) {
      if (isNewest()) setFailure((error as Error).message);
    }
  }, [store]);

  useEffect(() => {
    load();
    const stop = navigation.addListener('focus', load);
    return () => {
      stop();
      loads.current += 1;
    };
  }, [load, navigation]);

  /** Runs a change, tells its outcome and reads everything anew. */
  async function change(work: () => Promise<unknown>) {
    try {
      await withLoading(work);
      Toast.success(t('saveSuccess'));
    } catch (error) {
      showError(error);
    }
    load();
  }

  const mayEdit = () =>
    PermissionSvc.hasPermissionAndShowMessage(Features.score.edit) && canEditScoreRules();

  function mayAsBoss() {
    const isBoss = userStore.isBoss() && canEditScoreRules();
    if (!isBoss) Toast.show(t('scoreRulesViewOnly'));
    return isBoss;
  }

  const rounding = Number(commonStore.businessParams[BusinessParamKeys.ROFA_ROUNDING_SCORE] || 0);

  function openRoundingPicker() {
    if (!isReady || !mayEdit()) return;
    const options = ROUNDING.map((key) => t(key));
    ActionSheet.showActionSheetWithOptions({ title: t('scoreRoundingMode'), options }, (index) => {
      if (index !== rounding) change(() => settings.saveRoundingMode(String(index)));
    });
  }

  async function switchPoints(isOn: boolean) {
    if (!mayAsBoss()) return;
    const question = { message: t('scoreCloseQuestion'), showCancelBtn: true };
    if (!isOn && !(await asyncConfirmAlert(question))) return;
    await change(() => store.changeScoreOpenState(!isOn));
  }

  function clean() {
    if (!mayAsBoss()) return;
    AdvancedAlert.show({
      message: t('scoreCleanQuestion', { shop: commonStore.shopDetail?.name ?? '' }),
      isShowSubTitle: true,
      onConfirm(keepsLevels) {
        store.setKeepCustRank(Boolean(keepsLevels));
        change(async () => store.cleanScore());
      },
    });
  }

  if (failure && !store.failedEarnRule) {
    return <EmptyView desc={failure} containReload onReloadHandler={load} />;
  }
  const { type, money, score } = store;
  return (
    <KeyboardAwareScrollView
      bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET}
      contentContainerStyle={styles.content}
    >
      <SeparatorLine height={10} transparent />
      <FormSwitchCell title={t('useScore')} value={useScore} onValueChange={switchPoints} />
      {useChainScore ? <Text style={styles.note}>{t('scoreOfChain')}</Text> : null}
      {store.failedEarnRule ? (
        <ScoreGroup>
          <Text style={styles.failure}>{t('scoreEarnRuleFailed')}</Text>
          <ConfirmButton
            text={t('tryAgain')}
            onClick={() => change(() => settings.retryEarnRule())}
          />
        </ScoreGroup>
      ) : null}
      {useScore ? (
        <>
          <ScoreGroup>
            <Text style={styles.title}>
              {t(type === ScoreKind.sale ? 'scoreBySale' : 'scoreByRecharge')}
            </Text>
            <ScoreRatio
              centered
              leftTitle={t(type === ScoreKind.sale ? 'cusEveryPay' : 'cusEveryRecharge')}
              rightTitle={t('canGetScore')}
              left={<ScoreValue centered value={money || 0} unit={curMoneyUnit} />}
              right={<ScoreValue centered value={score || 0} unit={pointsUnit(score)} />}
            />
            <ConfirmButton
              text={t('edit')}
              disabled={!isReady || useChainScore}
              onClick={() => mayEdit() && navigation.navigate('ScoreEditScreen', { store })}
            />
          </ScoreGroup>
          <SeparatorLine height={10} transparent />
          {commonStore.hasPermission(Features.manyIntegral.add) ? (
            <>
              <ListViewTextArrowCell
                title={t('multiplePoints')}
                tapHandler={() => navigation.navigate('MultiIntegralScreen')}
              />
              <SeparatorLine />
            </>
          ) : null}
          <ListViewTextArrowCell
            title={t('scoreRoundingMode')}
            value={t(ROUNDING[rounding] ?? 'notRound')}
            tapHandler={openRoundingPicker}
          />
          <SeparatorLine />
          <DiscountNoScoreItem settings={settings} isReady={isReady} onSaved={load} />
          <SeparatorLine height={10} transparent />
          <ListViewTextArrowCell
            title={t('scoreClearYearly')}
            value={store.autoScoreClearOpened ? clearingDayText(store.clearingDay) : t('notOpened')}
            tapHandler={() => navigation.navigate('ScoreClearSettingsScreen', { store })}
          />
          <SeparatorLine />
          <ListViewTextArrowCell
            title={t('scoreExpiry')}
            value={expiry}
            valueNumberOfLines={2}
            tapHandler={() => navigation.navigate('ScoreExpireScreen', { store })}
          />
          <SeparatorLine height={10} transparent />
          <ListViewTextArrowCell
            title={t('scoreRecalculate')}
            tapHandler={() => {
              if (isReady && mayEdit()) withLoading(() => store.recalculate()).catch(showError);
            }}
          />
          <SeparatorLine />
          <ListViewTextArrowCell title={t('scoreClean')} tapHandler={clean} />
        </>
      ) : null}
    </KeyboardAwareScrollView>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    content: { paddingBottom: 30 },
    note: { ...text.note, margin: 14 },
    title: text.heading,
    failure: { ...text.body, color: colors.qk_redColor },
  });
}
