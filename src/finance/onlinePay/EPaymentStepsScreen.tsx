/*
 * Leads through the application: it loads the shop's record, lists the steps with their progress,
 * and hands the whole in with a code sent by SMS. One EPaymentStore is made here and passed to
 * each step's screen, so entries survive moving between the steps. Submitting has a fixed order:
 * the code is requested, then typed into a dialog, then sent with the application.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { useReading } from '../../components/list/useReading';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AuthTitleView } from './AuthTitleView';
import { AuthTopTip } from './AuthTopTip';
import { EPaymentStore } from './EPaymentStore';
import { useFreshPayState } from './useFreshPayState';

/** The steps by which a shop becomes a merchant, and the way to hand them in. */
export const EPaymentStepsScreen = observer(function EPaymentStepsScreen(
  props: ScreenProps<{ merchantId?: number } | undefined>,
) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // Made once per mount, so the id is fixed from then on; without one the server is asked for no
  // particular record.
  const [store] = useState(() => new EPaymentStore(route.params?.merchantId));
  // The store is asked at the moment of leaving, so entries made on the step screens count too.
  const leave = useUnsavedWork({ ...props, hasChanges: () => store.hasChanges });
  useFreshPayState();

  // Just unread is used: once shopData is there, the list reads the store itself, and a later
  // failed load doesn't take its place.
  const { unread } = useReading(() => store.fetchShopInfo());

  async function openAgreement() {
    try {
      await store.fetchAgreementURL();
      // The address takes time to arrive. If the user has moved on by then, no web page is opened
      // over the other screen.
      if (navigation.isFocused()) navigation.navigate('WebScreen', { url: store.agreementURL });
    } catch (error) {
      showError(error);
    }
  }

  async function submit() {
    try {
      await withLoading(() => store.requestSMS());
    } catch (error) {
      showError(error);
      // No code was sent, so there is nothing to ask for and the dialog stays away.
      return;
    }
    // Opened after requestSMS has finished, because that call fills in the bossPhone shown in the
    // subtitle.
    PromptInputDialog.show({
      title: t('enterVerifyCode'),
      subTitle: t('codeSentTo', { mobile: store.bossPhone }),
      keyboardType: 'number-pad',
      isCode: true,
      maxLength: 6,
      noDismissWhenCheckFail: true,
      // If submitEPayment fails, the error goes on to the dialog, and neither the success message
      // nor goBack is reached.
      async onConfirm(code) {
        await withLoading(() => store.submitEPayment(code.trim()));
        Toast.success(t('submitSuccess'));
        navigation.goBack();
      },
    });
  }

  // An application under check shows that, even if the record still carries a reason; with
  // neither, the bar is left out.
  const state = store.isBeingChecked ? t('checking') : store.shopData?.reason;
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('openOnlinePay')}
        onLeftClickHandler={leave}
      />
      {state ? <AuthTopTip title={state} /> : null}
      <DuoContentSafeAreaView>
        {store.shopData ? null : unread}
        {store.shopData ? (
          <>
            <ScrollView>
              <AuthTitleView title={t('merchantSteps')} subTitle={t('merchantStepsNote')} />
              {store.applyFlowData.map(({ title, subtitle, isDone, routerName }) => (
                <ListViewTextArrowCell
                  key={routerName}
                  style={styles.step}
                  title={
                    <View style={styles.texts}>
                      <Text style={styles.title}>{t(title)}</Text>
                      <Text style={styles.note}>{t(subtitle)}</Text>
                    </View>
                  }
                  value={t(isDone ? 'stepDone' : 'stepOpen')}
                  valueTextStyle={isDone && styles.done}
                  tapEnable={!store.isBeingChecked}
                  tapHandler={() => navigation.navigate(routerName, { store })}
                />
              ))}
              <Text style={styles.agreement} accessibilityRole="link" onPress={openAgreement}>
                {t('payAgreement')}
              </Text>
            </ScrollView>
            <FormFooter text={t('agreeAndSubmit')} disabled={!store.isReady} onClick={submit} />
          </>
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    step: { marginBottom: 10, paddingVertical: 14 },
    texts: { flexShrink: 1, gap: 4 },
    title: text.value,
    note: text.note,
    done: { color: colors.qk_greenColor },
    agreement: { ...text.link, padding: 20 },
  });
}
