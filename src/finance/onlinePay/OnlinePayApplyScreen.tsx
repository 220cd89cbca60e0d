/*
 * Shows the payment application in three modes: a new draft, a correction, or the record held by
 * the bank. Writing works on the draft in the shared store, viewing on a form derived from the
 * last record read. The button in the header moves on: from viewing to a correction, and from
 * writing to the licence question or the photos once the form is complete. Nothing is submitted
 * here.
 */
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { useReading } from '../../components/list/useReading';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ApplicationFields } from './ApplicationFields';
import { ApplyState } from './OnlinePayApplyStore';
import { OnlinePayCredentialsInfoCell } from './OnlinePayCredentialsInfoCell';
import { credentialItems, isComplete } from './PayApplication';

/** How the form was opened. */
const Mode = { NEW: 0, EDIT: 1, VIEW: 2 } as const;

/**
 * A status outside these three is shown as unknown. REFUSED is -1, which works as a key because
 * objects keep it as the string "-1".
 */
const STATES: Record<number, TextKey> = {
  [ApplyState.CHECKING]: 'checking',
  [ApplyState.REFUSED]: 'checkFail',
  [ApplyState.PASSED]: 'checkPass',
};

/** The application for online payment: to write, to correct, or as the bank holds it. */
export const OnlinePayApplyScreen = observer(function OnlinePayApplyScreen({
  navigation,
  route,
}: ScreenProps<{ mode?: number } | undefined>) {
  const store = stores.onlinePayApplyStore;
  const styles = withPropsStyles(useTheme(), getStyles);
  // Opened without parameters, the form counts as new.
  const mode = route.params?.mode ?? Mode.NEW;
  const isView = mode === Mode.VIEW;
  const application = isView ? store.held : store.application;

  // Viewing asks the bank each time, whereas writing just prepares the draft. startEditing()
  // leaves written work alone, so coming here again costs no typing.
  const { unread } = useReading(async () => {
    if (isView) await store.fetchOnlinePayApplyRecord();
    else store.startEditing();
  });

  function handleNext() {
    if (isView) {
      // Fills the draft from the record on view, unless unsent changes are there; those are kept
      // and shown instead.
      store.startEditing();
      // The form opens above itself: going to it by name would only come back here.
      navigation.push('OnlinePayApplyScreen', { mode: Mode.EDIT });
    } else if (!isComplete(application)) {
      Toast.show(t('checkRequire'));
    } else if (mode === Mode.NEW && application.hasBusinessLicense === 1) {
      // Only a new application with a licence is asked about its kind. Mode 0 with
      // hasBusinessLicense 1 comes here; mode 1 with the same licence goes straight to the photos
      // and keeps the answer in the draft.
      navigation.navigate('HasThreeBusinessLicenseScreen');
    } else {
      navigation.navigate('OnlinePayCredentialUploadScreen');
    }
  }

  // A record read earlier stays on view while it is read again, or if that fails. The whole page
  // gives way just where there is nothing to show.
  if (unread && !store.applyDetail) {
    return (
      <Page>
        <NavigationHeaderWithRoute navigationTitleItem={t('payApplication')} />
        {unread}
      </Page>
    );
  }

  // The defaults let this run without a record. They don't show then, because the state block
  // below needs applyDetail.
  const { status = ApplyState.CHECKING, reason } = store.applyDetail ?? {};
  // Viewing adds the state, the photos and the way to begin again; it withholds navigation from
  // the fields, which get it just for writing.
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('payApplication')}
        navigationRightItem={t(isView ? 'editAgain' : 'nextStep')}
        onRightClickHandler={handleNext}
      />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.content}>
          {isView && store.applyDetail ? (
            <View style={styles.state}>
              <Text style={status === ApplyState.REFUSED ? styles.refused : styles.stateText}>
                {t(STATES[status] ?? 'unknownState')}
              </Text>
              {reason ? <Text style={styles.reason}>{reason}</Text> : null}
            </View>
          ) : null}
          <ApplicationFields
            application={application}
            navigation={isView ? undefined : navigation}
          />
          {isView
            ? credentialItems(application).map((item) => (
                <OnlinePayCredentialsInfoCell
                  key={item.title}
                  {...item}
                  photos={application.photos}
                />
              ))
            : null}
        </ScrollView>
        {isView ? (
          <FormFooter
            title={t('refill')}
            onPress={() => navigation.navigate('HasBusinessLicenseScreen')}
          />
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    content: { paddingBottom: 20 },
    state: { padding: 16, gap: 4, alignItems: 'center' },
    stateText: text.heading,
    refused: { ...text.heading, color: colors.qk_redColor },
    reason: { ...text.note, textAlign: 'center' },
  });
}
