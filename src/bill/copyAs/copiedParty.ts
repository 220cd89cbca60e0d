import { userAlert } from '../../components/popup/userAlert';
import { t } from '../../core/texts/i18n';
import { CustomerQuery } from '../../db/CustomerQuery';
import { ProviderQuery } from '../../db/ProviderQuery';
import type { BillFullMain } from '../details/BillFullRecord';

const STOPPED = 0;

const find = {
  customer: CustomerQuery.getCustomerWithID,
  provider: ProviderQuery.getProviderWithID,
};

/** Whose bill a copy is: nobody's yet where he was stopped since, which the user is told. */
export async function copiedParty({ compId = 0, compName }: BillFullMain, kind: keyof typeof find) {
  const party = compId > 0 ? await find[kind](compId) : undefined;
  if (party?.flag !== STOPPED) return { compId, compName };
  const name = 'userName' in party ? party.userName : party.name;
  await userAlert({ message: t('stoppedPartyCantCopy', { name }) });
  return { compId: 0, compName: '' };
}
