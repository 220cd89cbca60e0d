import { StyleSheet, View } from 'react-native';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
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
  const styles = withPropsStyles(useTheme(), getStyles);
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
          <View style={styles.page}>
            <NavigationHeaderWithRoute navigationTitleItem={t('openOnlinePay')} />
            {unread}
          </View>
        </WebScreenContainer>
      </View>
    );
  }
  const params = {
    url: pageAddress(answer.data),
    title: t('openOnlinePay'),
    isPhonePage: true,
    messageHandler({ eventName }: { eventName?: string }) {
      if (eventName === 'applyForMerchant') navigation.navigate('EPaymentStepsScreen');
    },
  };
  return <WebScreen navigation={navigation} route={{ ...route, params }} />;
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    backdrop: { flex: 1, backgroundColor: '#0000007a' },
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
