import { StackActions } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { Toast } from '../../components/popup/Toast';
import { DefaultScanAdaptor } from '../../components/scan/ScanAdaptor';
import { ScanSvc } from '../../components/scan/ScanSvc';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { AppConfig } from '../../core/AppConfig';
import { t } from '../../core/i18n';
import { track } from '../../core/track';
import { navigationRef } from '../../navigation/navigationRef';
import { codeTarget } from './codeTarget';

async function askToUpgrade() {
  const message = t('codeNeedsUpgrade');
  if (await asyncConfirmAlert({ message, showCancelBtn: true })) {
    const url = `${AppConfig.commonWebDocUrl}helpCenter/autoService/upgrade`;
    navigationRef.navigate('WebScreen', { url });
  }
}

/** Anybody can print such a code: the user sees where it leads before he goes there. */
async function openStrange(url: string) {
  const message = t('openStrangeAddress', { url });
  if (await asyncConfirmAlert({ message, showCancelBtn: true })) {
    navigationRef.navigate('WebScreen', { url, isForeign: true });
  }
}

/** Scans a code without saying before what it is: a piece of goods, a supplier's bill, or a page. */
export function scanFromHome() {
  track('UA_HOME_TOP_BAR', { path1: '扫一扫' });
  const adaptor = new DefaultScanAdaptor('all');
  adaptor.renderFooterContent = () => (
    <View style={styles.footer}>
      <Text style={styles.text}>{t('scanFeaturesDescription')}</Text>
    </View>
  );
  adaptor.setResultCb((code) => {
    const target = codeTarget(code);
    if (!target) {
      Toast.show(t('codeNotKnown'));
      return true;
    }
    if (target.kind === 'page') {
      navigationRef.dispatch(StackActions.replace(target.name, target.params));
      return false;
    }
    navigationRef.dispatch(StackActions.pop());
    if (target.kind === 'upgrade') askToUpgrade();
    else openStrange(target.url);
    return false;
  });
  return ScanSvc.shared().scan(adaptor);
}

const styles = StyleSheet.create({
  footer: {
    position: 'absolute',
    bottom: 150,
    width: '100%',
    height: 100,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 32,
  },
  text: {
    fontSize: ScreenScale.fontSize(14),
    lineHeight: 20,
    textAlign: 'center',
    color: '#FFFFFF',
  },
});
