import { ParameterSvc } from '../core/parameters/ParameterSvc';
import { stores } from '../core/stores';
import { operation } from '../net/operation';

const CODE = 'rofa_pur_auto_match_supp';
const USER = '13';

const load = operation<{ val?: string }>('vx-config-param-getParamVal');

const owner = () => ({ domainKind: 'personal', ownerId: stores.userStore.user?.userId });

/** Whether the suppliers of purchased goods are found by themselves, as each user likes it. */
export const matchingSetting = {
  /** Nothing where the user never said it. */
  async load() {
    const { data } = await load({ ownerKind: USER, code: CODE, ...owner() });
    return data?.val === undefined || data.val === null ? undefined : data.val === '1';
  },

  save: (isOn: boolean) =>
    ParameterSvc.save({
      jsonParam: { ownerKind: USER, data: [{ code: CODE, val: isOn ? '1' : '0', ...owner() }] },
    }),
};
