import { CHANGED_MEANWHILE } from '../../net/changedMeanwhile';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { t } from '../texts/i18n';

/** An earlier form has arrived without anybody hearing of it: the record is another one since. */
export const changedUnheard = () =>
  new KZError(NetErrorType.BusinessError, t('changedMeanwhile'), { errorCode: CHANGED_MEANWHILE });
