import { StackActions } from '@react-navigation/native';
import { isBillNo } from '../../bill/history/isBillNo';
import type { ConnectIds } from '../../chain/links/InviteConnectStore';
import { whyNotConnect } from '../../chain/links/whyNotConnect';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { DefaultScanAdaptor } from '../../components/scan/ScanAdaptor';
import { ScanSvc } from '../../components/scan/ScanSvc';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { inPlaceOf, openScannedBill } from '../../devices/openScannedBill';
import { ScanFooter } from '../../devices/scan/ScanFooter';
import { navigationRef } from '../../navigation/navigationRef';
import { CommonErrorDealSvc } from '../../net/CommonErrorDealSvc';
import { openExternalPage } from '../../platform/openExternalPage';
import { codeTarget } from './codeTarget';

async function askToUpgrade() {
  const message = t('codeNeedsUpgrade');
  if (await asyncConfirmAlert({ message, showCancelBtn: true })) {
    CommonErrorDealSvc.getInstance().openUpgrade();
  }
}

/** Anybody can print such a code: the user sees where it leads before he goes there. */
async function openStrange(url: string) {
  const message = t('openStrangeAddress', { url });
  if (await asyncConfirmAlert({ message, showCancelBtn: true })) {
    await openExternalPage(url);
  }
}

async function openDevice({ code, serialNo }: { code: string; serialNo: string }) {
  const { openScannedDevice } = await import('../../devices/openScannedDevice');
  await openScannedDevice(code, serialNo);
}

async function connect(ids: ConnectIds) {
  const { connectUpstream } = await import('../../chain/links/connectUpstream');
  if (await connectUpstream(ids)) track('UA_GLOBAL_SCAN', { path1: '批零连接' });
}

async function openTouched(code: string) {
  const { openSticker } = await import('../../stickers/openSticker');
  await openSticker(code);
}

/** Scans a code without saying before what it is: a piece of goods, a supplier's bill, or a page. */
export function scanFromHome() {
  track('UA_HOME_TOP_BAR', { path1: '扫一扫' });
  const adaptor = new DefaultScanAdaptor('all');
  adaptor.renderFooterContent = () => <ScanFooter text={t('scanFeaturesDescription')} />;
  adaptor.setResultCb((code) => {
    const target = codeTarget(code);
    if (!target) {
      Toast.show(t('codeNotKnown'));
      return true;
    }
    if (target.kind === 'page') {
      const { storage } = Features.purchase;
      const isStorage = target.name === 'ScanStorageScreen';
      if (isStorage && !PermissionSvc.hasPermissionAndShowMessage(storage)) return true;
      if (isBillNo(code)) {
        const open = inPlaceOf(adaptor);
        return openScannedBill(code, open).then((isOpen) => {
          if (!isOpen) open(target.name, target.params);
          return false;
        });
      }
      navigationRef.dispatch(StackActions.replace(target.name, target.params));
      return false;
    }
    const refusal = target.kind === 'connect' && whyNotConnect();
    // The scanner shows it until it is read.
    if (refusal) throw new Error(refusal);
    navigationRef.dispatch(StackActions.pop());
    if (target.kind === 'upgrade') askToUpgrade();
    else if (target.kind === 'device') openDevice(target).catch(showError);
    else if (target.kind === 'connect') connect(target.ids).catch(showError);
    else if (target.kind === 'sticker') openTouched(target.code).catch(showError);
    else openStrange(target.url).catch(showError);
    return false;
  });
  return ScanSvc.shared().scan(adaptor);
}
