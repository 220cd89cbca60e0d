import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormRadioCell } from '../../components/form/FormRadioCell';
import { FormScroll } from '../../components/form/FormScroll';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { clearingDayText } from './clearingDayText';
import { pointsUnit } from './pointsUnit';
import { ScoreClearDatePicker } from './ScoreClearDatePicker';
import { ScoreRuleSettingsStore } from './ScoreRuleSettingsStore';
import { ScoreKind } from './ScoreRuleTypes';
import type { ScoreStore } from './ScoreStore';
import { canEditScoreRules } from './scorePermission';
import { formatScoreSaveFailure, presentCleanupConflict } from './scorePrompts';
import { type EarnDraft, signature } from './signature';

function draftOf(store: ScoreStore): EarnDraft {
  const { payRuleItem, rechargeRuleItem, clearingDay, type } = store;
  return {
    type,
    moneyByPay: String(payRuleItem?.money ?? ''),
    scoreByPay: String(payRuleItem?.score ?? ''),
    moneyByRecharge: String(rechargeRuleItem?.money ?? ''),
    scoreByRecharge: String(rechargeRuleItem?.score ?? ''),
    scoreClearDays: clearingDay,
  };
}

/** Changes by what customers earn points, and the day on which points are cleared. */
export const ScoreEditScreen = observer(function ScoreEditScreen(
  props: ScreenProps<{ store: ScoreStore }>,
) {
  const { navigation, route } = props;
  const { store } = route.params;
  const [settings] = useState(() => new ScoreRuleSettingsStore(store));
  const [start, setStart] = useState(() => draftOf(store));
  const [draft, setDraft] = useState(start);
  const [isDone] = useState(() => ({ current: false }));
  const hasChanges = () => !isDone.current && signature(draft) !== signature(start);
  const leave = useUnsavedWork({ navigation, route, hasChanges });
  const change = (fields: Partial<EarnDraft>) => setDraft((now) => ({ ...now, ...fields }));

  const isSale = draft.type === ScoreKind.sale;
  const [moneyField, scoreField] = isSale
    ? (['moneyByPay', 'scoreByPay'] as const)
    : (['moneyByRecharge', 'scoreByRecharge'] as const);
  const mayClear = stores.userStore.isBoss() && canEditScoreRules() && store.autoScoreClearOpened;

  function onChooseDayPress() {
    if (!mayClear || settings.saving) return;
    ScoreClearDatePicker.show({
      value: [...draft.scoreClearDays],
      onConfirm: (days) => stores.userStore.isBoss() && change({ scoreClearDays: [...days] }),
    });
  }

  async function saveClearing(confirmed = false) {
    const [month, day] = draft.scoreClearDays;
    await settings.saveClearSettings({ flag: 1, month, day }, confirmed);
  }

  function finish() {
    isDone.current = true;
    Toast.success(t('saveSuccess'));
    navigation.goBack();
  }

  async function save() {
    endEditing();
    const [money, score] = [draft[moneyField], draft[scoreField]];
    if (!NumberUtl.isNumber(money) || !NumberUtl.isNumber(score)) {
      Toast.show(t('inputThanZeroValue'));
      return;
    }
    const isOtherDay = String(draft.scoreClearDays) !== String(start.scoreClearDays);
    const results = await withLoading(async () => {
      const rule = { type: draft.type, money: Number(money), score: Number(score) };
      const [earn] = await Promise.allSettled([
        settings.saveEarnRuleRequest(rule, Boolean(store.failedEarnRule)),
      ]);
      const isBlocked = earn.status === 'rejected' || !isOtherDay;
      return [earn, ...(isBlocked ? [] : await Promise.allSettled([saveClearing()]))];
    });
    if (results.every(({ status }) => status === 'fulfilled')) {
      finish();
      return;
    }
    // What is saved is no change any more.
    if (results[0].status === 'fulfilled') {
      setStart({ ...draft, scoreClearDays: start.scoreClearDays });
    }
    const conflict = (results[1] as PromiseRejectedResult | undefined)?.reason;
    const goOn = () => withLoading(() => saveClearing(true)).then(finish, showError);
    if (presentCleanupConflict(conflict, goOn)) return;
    const titles = ['scoreEarning', 'scoreClearYearly'] as const;
    const entries = results.map((result, index) => ({
      setting: titles[index],
      result,
      chainControlledRule: true,
    }));
    AppAlert.alert(t('hint'), formatScoreSaveFailure(entries));
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('scoreEarning')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          <SeparatorLine height={10} transparent />
          <FormRadioCell
            title={t('scoreEarnedBy')}
            selectedItem={draft.type}
            options={[
              { key: ScoreKind.sale as number, title: t('scoreBySale') },
              { key: ScoreKind.recharge as number, title: t('scoreByRecharge') },
            ]}
            onValueChanged={(type) => change({ type })}
          />
          <SeparatorLine />
          <FormEditorCell
            key={moneyField}
            type="num"
            title={t(isSale ? 'cusEveryPay' : 'cusEveryRecharge')}
            value={draft[moneyField]}
            maxLength={10}
            negativeEnable={false}
            valSubfix={stores.commonStore.curMoneyUnit}
            onValueChange={(text) => change({ [moneyField]: text })}
            showSeparator
          />
          <FormEditorCell
            key={scoreField}
            type="num"
            title={t('canGetScore')}
            value={draft[scoreField]}
            maxLength={10}
            negativeEnable={false}
            valSubfix={pointsUnit()}
            onValueChange={(text) => change({ [scoreField]: text })}
          />
          {store.autoScoreClearOpened ? (
            <>
              <SeparatorLine height={10} transparent />
              <FormEditorCell
                title={t('scoreClearYearly')}
                value={clearingDayText(draft.scoreClearDays)}
                readOnly={!mayClear}
                onPress={mayClear ? onChooseDayPress : undefined}
              />
            </>
          ) : null}
        </FormScroll>
        <FormFooter text={t('save')} onClick={save} />
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});
