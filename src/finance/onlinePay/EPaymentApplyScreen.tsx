import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { WebScreen } from '../../message/web/WebScreen';
import { WebScreenContainer } from '../../message/web/WebScreenContainer';
import type { ScreenProps } from '../../navigation/ScreenProps';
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
  const [appUrl, setAppUrl] = useState('');
  const { merchantId } = route.params ?? {};
  useFreshPayState();

  useEffect(() => {
    const loads = new NewestRequest();
    const load = () =>
      loads
        .apply(merchantApi.fetchPageParams({ subMerchantId: merchantId }), ({ data }) =>
          setAppUrl(pageAddress(data)),
        )
        .catch(showError);
    load();
    // After the forms the page has something else to say.
    let wasLeft = false;
    const stops = [
      navigation.addListener('blur', () => {
        wasLeft = true;
      }),
      navigation.addListener('focus', () => {
        if (wasLeft) load();
      }),
    ];
    return () => {
      for (const stop of stops) stop();
      loads.drop();
    };
  }, [navigation, merchantId]);

  if (!appUrl) {
    return (
      <View style={styles.backdrop}>
        <WebScreenContainer isPhonePage>
          <View style={styles.page}>
            <NavigationHeaderWithRoute navigationTitleItem={t('openOnlinePay')} />
          </View>
        </WebScreenContainer>
      </View>
    );
  }
  const params = {
    url: appUrl,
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
