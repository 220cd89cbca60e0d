import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { navigationRef } from '../../navigation/navigationRef';
import type { KZError } from '../../net/KZError';
import { BillPrintSvc } from '../BillPrintSvc';
import type { PrintItem } from '../PrintJob';

/** The template is gone: another one has to be chosen. */
const NO_TEMPLATE = 93;

const openTemplates = () => navigationRef.navigate('PZMTagPrintScreen');

/** Prints by the goods-code template that was chosen. It tells itself what goes wrong. */
export async function printGoodsCodeTags(printItems: PrintItem[]): Promise<boolean> {
  const { pzCodeTemplateId } = stores.commonStore;
  if (!pzCodeTemplateId) {
    track('UA_PZM_TAG_PRINT', { step: '未选模版打印' });
    AppAlert.alert(t('hint'), t('chooseGoodsCodeTemplate'), [
      { text: t('cancel') },
      { text: t('confirm'), onPress: openTemplates },
    ]);
    return false;
  }
  try {
    return await BillPrintSvc.printTag({
      printType: 'tag',
      extParams: { printItems, pzCodeTemplateId, isPZCode: true },
    });
  } catch (error) {
    const { message, errorCode = 0 } = error as KZError;
    const isGone = Math.abs(errorCode) === NO_TEMPLATE;
    Toast.dismiss(() =>
      AppAlert.alert(t('alertNoticeTitle'), message || t('tryPrintAgain'), [
        { text: t('validate'), onPress: isGone ? openTemplates : undefined },
      ]),
    );
    return false;
  }
}
