import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { userAlert } from '../../components/popup/userAlert';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { captureSession } from '../../core/loading/captureSession';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoConfirmAlert } from '../../duo/DuoConfirmAlert';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import {
  getCurrentDuoContextChangeBlocker,
  useDuoContextChangeReason,
} from '../../duo/DuoContextDraft';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import { forgetSession, stopSessionServices } from '../../login/logOut';
import { userLogout } from '../../login/sessionSvc';
import { navigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CheckRow } from '../CheckRow';
import { ClearDataRemindView } from './ClearDataRemindView';
import { ClearDataSMSCodeView } from './ClearDataSMSCodeView';
import { ClearDataStore } from './ClearDataStore';

const BEFORE_LAST_QUESTION_MS = 500;

/** Clears the data of the unit, after the boss has confirmed it four times. */
export const ClearDataSelectionScreen = observer(function ClearDataSelectionScreen({
  navigation,
  route,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ClearDataStore());
  const blocker = useDuoContextChangeReason(route.key);
  const lastQuestion = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isSwitching = useRef<Promise<unknown>>(undefined);
  const hasToldOfRun = useRef(false);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => store.isPending,
    ask: mayLeave,
  });

  useEffect(() => {
    store.loadCardState().catch(showError);
    return () => clearTimeout(lastQuestion.current);
  }, [store]);

  /** The member card comes back first, whichever way the page is left. */
  async function mayLeave() {
    if (store.isClearing) {
      if (!hasToldOfRun.current) Toast.show(t('clearingRuns'));
      hasToldOfRun.current = true;
      return false;
    }
    try {
      await isSwitching.current?.catch(() => undefined);
      if (!store.hasClosedCard) return true;
      await userAlert({ message: t('openVipCardAgain'), confirmBtnTxt: t('open') });
      await withLoading(() => store.switchCard(1));
      Toast.success(t('openSuccess'));
      return true;
    } catch (error) {
      showError(error);
      return false;
    }
  }

  /** Other pages may hold what the clearing would take away. */
  function isBlocked() {
    const found = getCurrentDuoContextChangeBlocker(route.key);
    if (found) AppAlert.alert(t('reminder'), found.reason);
    return Boolean(found);
  }

  async function goNext() {
    if (isBlocked()) return;
    try {
      if (store.isCardOn === undefined) await withLoading(store.loadCardState);
      if (store.isCardOn && !store.hasClosedCard) {
        await userAlert({ message: t('closeVipCardFunAfterClearDataTip') });
        if (isBlocked()) return;
        isSwitching.current = withLoading(() => store.switchCard(0));
        await isSwitching.current;
      }
      await withLoading(store.loadOptions);
    } catch (error) {
      showError(error);
    }
  }

  function verify() {
    if (!store.chosen.length) {
      Toast.show(t('chooseWhatToClear'));
      return;
    }
    const shopName = stores.userStore.user?.shopName ?? '';
    const parts = store.chosen.map(({ name }) => name);
    ClearDataSMSCodeView.show({
      onCode: (code) =>
        ClearDataRemindView.show({ shopName, parts, onConfirm: () => onAlertConfirmClear(code) }),
    });
  }

  function onAlertConfirmClear(code: string) {
    lastQuestion.current = setTimeout(
      () => DuoConfirmAlert.alert(t('hint'), t('confirmStartClearData'), () => clear(code)),
      BEFORE_LAST_QUESTION_MS,
    );
  }

  async function clear(code: string) {
    if (isBlocked()) return;
    const isSameSession = captureSession();
    hasToldOfRun.current = false;
    try {
      await withLoading(() => store.clear(code));
    } catch (error) {
      if (isSameSession()) showError(error);
      return;
    }
    if (!isSameSession()) return;
    stopSessionServices();
    userLogout().catch(() => undefined);
    forgetSession();
    navigationRef.navigate('AuthStack');
    Toast.success(t('waitClearLoginAgain'));
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('clearData')}
        onLeftClickHandler={leave}
        enableBackToHome="never"
      />
      <DuoContentSafeAreaView>
        <ScrollView style={styles.fill} contentContainerStyle={styles.content}>
          {store.isChoosing ? (
            store.carryOptions.map((option) => (
              <CheckRow
                key={option.code}
                title={option.name}
                isChecked={Boolean(option.selected)}
                isForced={store.isForced(option)}
                onPress={() => store.toggle(option)}
              />
            ))
          ) : (
            <Reminder openVip={store.isCardOn} />
          )}
        </ScrollView>
        {blocker ? <Text style={styles.blocker}>{blocker}</Text> : null}
        <ConfirmButton
          style={styles.button}
          text={t(store.isChoosing ? 'startClearing' : 'continue')}
          disabled={Boolean(blocker)}
          onClick={store.isChoosing ? verify : goNext}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function Reminder({ openVip }: { openVip?: boolean }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <>
      <Text style={styles.title}>{t('clearDataRemindTip')}</Text>
      <Text style={styles.paragraph}>
        {t('clearDataRemindTip1')}
        <Text style={styles.highlight}>{t('clearDataRemindTip2')}</Text>
        {t('clearDataRemindTip3')}
      </Text>
      <Text style={styles.paragraph}>{t('clearDataRemindTip4')}</Text>
      {openVip ? (
        <Text style={styles.paragraph}>
          {t('clearDataRemindTip5')}
          <Text style={styles.highlight}>{t('clearDataRemindTip6')}</Text>
          {t('clearDataRemindTip7')}
          <Text style={styles.highlight}>
            {t('clearDataRemindTip8')}
            {t('clearDataRemindTip9')}
          </Text>
        </Text>
      ) : null}
    </>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    fill: { flex: 1 },
    content: { paddingTop: 10, paddingBottom: 20 },
    title: { ...text.name, marginTop: 10, marginBottom: 20, textAlign: 'center' },
    paragraph: {
      ...text.note,
      marginBottom: 10,
      paddingHorizontal: 15,
      color: colors.qk_secondaryInfoColor,
    },
    highlight: { color: colors.qk_primaryColor },
    blocker: { ...text.caption, paddingHorizontal: 15, textAlign: 'center' },
    button: { marginHorizontal: 14, marginTop: 10, marginBottom: 20 },
  });
}
