import { ParameterSvc } from '../../core/parameters/ParameterSvc';
import { stores } from '../../core/stores';

const CODE = 'rofa_enable_multi_vip_card';

/** Whether the business has more than one membership card. */
export async function hasSeveralCards() {
  const ownerId = stores.userStore.user?.tenantId ?? '';
  const { data } = await ParameterSvc.ofTenant({ codes: CODE, ownerId }, 'system');
  return Number(data?.[CODE]) > 0;
}
