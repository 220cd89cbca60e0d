import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useReducer, useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormScroll } from '../../components/form/FormScroll';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { EmptyView } from '../../components/list/EmptyView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { WaitingSign } from '../../components/list/WaitingSign';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { saveParameter } from '../../core/parameters/saveParameter';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AdvancedAlert } from './AdvancedAlert';
import { MonthsEditor, periodText } from './MonthsEditor';
import { ScoreGroup } from './ScoreControls';
import { type ManualSnapshot, ScoreExpireStore } from './ScoreExpireStore';
import type { ScoreStore } from './ScoreStore';
import { presentCleanupConflict } from './scorePrompts';

const MOST_LETTERS = 30;
const CONFIRM_AFTER_SECONDS = 5;

interface SaveOptions {
  onlyDisableAuto?: boolean;
  confirmedClear?: boolean;
}

/** How long points last, and ending the old ones once by hand. */
export const ScoreExpireScreen = observer(function ScoreExpireScreen(
  props: ScreenProps<{ store?: ScoreStore } | undefined>,
) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ScoreExpireStore(route.params?.store));
  const isMounted = useRef(true);
  /** After a refusal the field shows again what holds. */
  const [refusals, countRefusal] = useReducer((count: number) => count + 1, 0);

  const load = useCallback(() => {
    // The page shows what went wrong.
    store.loadSettings().catch(() => undefined);
  }, [store]);

  useEffect(() => {
    isMounted.current = true;
    load();
    const stop = navigation.addListener('beforeRemove', (event) => {
      if (store.saving || store.submitting) event.preventDefault();
    });
    return () => {
      isMounted.current = false;
      stop();
    };
  }, [load, navigation, store]);

  async function save(
    edits: { months: number; flag: number },
    options: SaveOptions = {},
    retry = false,
  ) {
    if (!isMounted.current) return;
    try {
      await (retry ? store.retrySave(options) : store.saveSettings(edits, options));
      if (isMounted.current) Toast.success(t('saveSuccess'));
    } catch (error) {
      if (!isMounted.current) return;
      countRefusal();
      const goOn = () => save(edits, { ...options, confirmedClear: true }, retry);
      if (presentCleanupConflict(error, goOn)) return;
      AppAlert.alert((error as Error).message || store.saveFailureMessage);
    }
  }

  async function submitCleanup(expected: ManualSnapshot, confirmedClear = false) {
    if (!isMounted.current) return;
    try {
      await withLoading(() => store.submitManual({ expected, confirmedClear }));
      if (!isMounted.current) return;
      AppAlert.alert(t('hint'), t('scoreExpireStarted'), [{ text: t('understood') }]);
    } catch (error) {
      if (!isMounted.current) return;
      if (!presentCleanupConflict(error, () => submitCleanup(expected, true))) showError(error);
    }
  }

  function scopeText() {
    if (store.shared) return t('allShops');
    const { selectedShopIds, shopOptions } = store;
    const count = selectedShopIds.length;
    if (count > 1) return t('scoreExpireSelectedShops', { count });
    const label = shopOptions.find(({ value }) => value === selectedShopIds[0])?.label ?? '';
    const letters = [...label];
    return letters.length > MOST_LETTERS ? `${letters.slice(0, MOST_LETTERS).join('')}…` : label;
  }

  function confirmCleanup() {
    if (!store.canSubmit) return;
    const snapshot = store.getManualSnapshot();
    const period = periodText(snapshot.months);
    AdvancedAlert.show({
      title: t('scoreExpireConfirmTitle'),
      message: t('scoreExpireConfirmMessage', { shops: scopeText(), period }),
      delayConfirm: CONFIRM_AFTER_SECONDS,
      onConfirm: () => submitCleanup(snapshot),
    });
  }

  const chooseShops = () =>
    navigation.navigate('MultiShopChooseScreen', {
      ids: store.selectedShopIds,
      defaultChooseAllShop: false,
      // An empty choice means all shops only where these were chosen.
      emptyReturnNull: true,
      onSuccess(shops: { id: number }[] | null) {
        const ids = shops?.map(({ id }) => String(id)) ?? [];
        try {
          store.setSelectedShopIds(shops?.length === 0 ? ['-1'] : ids);
        } catch (error) {
          showError(error);
        }
      },
    });

  const { months, autoEnabled, loadError, failedSave, loaded, repairableConfig } = store;
  const isClosed = store.busy || !store.mayChange;
  const isShown = loaded || repairableConfig || Boolean(failedSave);
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('scoreExpiry')} />
      <DuoContentSafeAreaView>
        {isShown ? (
          <FormScroll contentContainerStyle={styles.content}>
            {loadError ? <Text style={styles.failure}>{loadError}</Text> : null}
            {failedSave ? (
              <ScoreGroup>
                <Text style={styles.failureText}>{store.saveFailureMessage}</Text>
                <ConfirmButton text={t('tryAgain')} onClick={() => save(failedSave, {}, true)} />
              </ScoreGroup>
            ) : null}
            <SeparatorLine height={10} transparent />
            <FormSwitchCell
              title={t('scoreExpireAuto')}
              hintMessage={t('scoreExpireAutoTip')}
              value={autoEnabled}
              // It can still be switched off in a chain. Why it isn't switched on stands below.
              readOnly={isClosed || (store.chainBlocked && !autoEnabled)}
              onValueChange={(isOn) =>
                save({ months: months || 6, flag: isOn ? 1 : 0 }, { onlyDisableAuto: !isOn })
              }
            />
            <ScoreGroup>
              <Text style={styles.title}>{t('scoreExpirePeriod')}</Text>
              <MonthsEditor
                key={refusals}
                months={months}
                disabled={isClosed}
                onConfirm={(period) => save({ months: period, flag: autoEnabled ? 1 : 0 })}
              />
            </ScoreGroup>
            <SeparatorLine height={10} transparent />
            <FormSwitchCell
              title={t('scoreExpireInAllShops')}
              value={store.shared}
              readOnly={isClosed}
              onValueChange={(isOn) =>
                saveParameter('sales_client_score_share', isOn).catch(showError)
              }
            />
            <SeparatorLine />
            <FormEditorCell
              title={t('scoreExpireByHand')}
              value={scopeText()}
              readOnly={store.shared || isClosed}
              onPress={store.shared || isClosed ? undefined : chooseShops}
            />
            <ConfirmButton
              style={styles.run}
              text={t('scoreExpireNow')}
              disabled={!store.canSubmit}
              onClick={confirmCleanup}
            />
            <Text style={styles.note}>{t(store.manualNote)}</Text>
          </FormScroll>
        ) : null}
        {isShown || loadError ? null : <WaitingSign />}
        {!isShown && loadError ? (
          <EmptyView desc={loadError} containReload onReloadHandler={load} />
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    content: { paddingBottom: 30 },
    title: text.heading,
    failure: { ...text.body, margin: 16, color: colors.qk_redColor },
    failureText: { ...text.body, color: colors.qk_redColor },
    run: { marginHorizontal: 16, marginTop: 16 },
    note: { ...text.note, margin: 16 },
  });
}
