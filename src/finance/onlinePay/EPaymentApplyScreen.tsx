/*
 * Opens the merchant service's web page once its parameters have been fetched. Until there is an
 * answer, a page of the same title shows what useReading offers instead. The parameters are read
 * again whenever the user comes back, and a message from the page can lead on to the native
 * application steps.
 */
import { StyleSheet, View } from 'react-native';
import { useReading } from '../../components/list/useReading';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { WebScreen } from '../../message/web/WebScreen';
import { WebScreenContainer } from '../../message/web/WebScreenContainer';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useWhenBack } from '../../navigation/useWhenBack';
import { merchantApi } from './merchantApi';
import { pageAddress } from './pageAddress';
import { useFreshPayState } from './useFreshPayState';

interface Params {
  /** One of several merchants. */
  merchantId?: string;
}

/** The merchant service's own pages: to apply, and later to look after the merchant. */
export function EPaymentApplyScreen({ navigation, route }: ScreenProps<Params | undefined>) {
  const { merchantId } = route.params ?? {};
  useFreshPayState();
  const { answer, read, unread } = useReading(
    () => merchantApi.fetchPageParams({ subMerchantId: merchantId }),
    { subject: merchantId },
  );
  // After the forms the page has something else to say.
  useWhenBack(read);

  if (!answer) {
    return (
      <View style={styles.backdrop}>
        <WebScreenContainer isPhonePage>
          <Page>
            <NavigationHeaderWithRoute navigationTitleItem={t('openOnlinePay')} />
            {unread}
          </Page>
        </WebScreenContainer>
      </View>
    );
  }
  // These replace the route's own params, so WebScreen gets an address and a handler where this
  // screen got a merchantId.
  const params = {
    url: pageAddress(answer.data),
    title: t('openOnlinePay'),
    isPhonePage: true,
    messageHandler({ eventName }: { eventName?: string }) {
      // Other events are ignored. No merchantId is passed on, so the steps screen works on the
      // open application or a new one.
      if (eventName === 'applyForMerchant') navigation.navigate('EPaymentStepsScreen');
    },
  };
  return <WebScreen navigation={navigation} route={{ ...route, params }} />;
}

const styles = StyleSheet.create({
  backdrop: { flex: 1, backgroundColor: '#0000007a' },
});
