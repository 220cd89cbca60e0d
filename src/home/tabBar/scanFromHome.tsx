import { StackActions } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import { Toast } from '../../components/popup/Toast';
import { DefaultScanAdaptor } from '../../components/scan/ScanAdaptor';
import { ScanSvc } from '../../components/scan/ScanSvc';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { t } from '../../core/i18n';
import { TextUtl } from '../../core/TextUtl';
import { track } from '../../core/track';
import { navigationRef } from '../../navigation/navigationRef';

/** Without spaces, and with nothing that only addresses and records have. */
const BARCODE = /^[\w.-]+$/;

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
    const param = TextUtl.getBillParamsByUrl(code);
    const open = (name: string, params: object) => {
      navigationRef.dispatch(StackActions.replace(name, params));
      return false;
    };
    if (param) return open('ScanStorageScreen', { param });
    if (/^https?:\/\//i.test(code)) return open('WebScreen', { url: code, isForeign: true });
    if (BARCODE.test(code)) return open('GlobalSearchScreen', { searchToken: code });
    Toast.show(t('codeNotKnown'));
    return true;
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
