import { asyncConfirmAlert } from '../components/popup/asyncConfirmAlert';
import { t } from '../core/texts/i18n';

/** A level goes on counting for who is no member any more: whoever ends his membership says whether it should. */
export const askToEndLevel = (level: string) =>
  asyncConfirmAlert({
    message: t('levelStaysAsk', { level }),
    confirmBtnTxt: t('takeLevelAway'),
    cancelBtnTxt: t('keepLevel'),
    showCancelBtn: true,
  });
