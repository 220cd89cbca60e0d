import type { ListParams } from '../../components/list/ListBaseStore';
import { newHashKey } from '../../core/saving/newHashKey';
import { t } from '../../core/texts/i18n';
import { VipCardApi } from '../card/VipCardApi';
import { labelNameLimit } from './labelNameLimit';

type Id = number | string;

/** Why a label can't be called so; nothing for a good name. */
export function labelNameFault(name: string) {
  if (!name.trim()) return t('inputLabelName');
  const num = labelNameLimit(name);
  return name.trim().length > num ? t('labelNameLimit', { num }) : undefined;
}

/** Done twice, these come to the same: a repetition needs no key of the first try. */
const ownKey = () => newHashKey();

/** The server's operations on customer labels, in the words of their screens. */
export const CustomerLabelSvc = {
  page: ({ searchToken, ...params }: ListParams) =>
    VipCardApi.listLabel({ ...params, ...(searchToken && { searchToken }) }),

  save: (labelName: string, hashKey: string, id?: Id) =>
    VipCardApi.saveLabel({ jsonParam: { id, labelName: labelName.trim(), hashKey } }),

  rename: (id: Id, labelName: string) => CustomerLabelSvc.save(labelName, ownKey(), id),

  changeOfCustomer: (custId: Id, added: Id[], removed: Id[]) =>
    VipCardApi.saveLabelsOfCustomer({
      jsonParam: {
        custId,
        hashKey: ownKey(),
        addLabelIds: added.join(),
        rmLabelIds: removed.join(),
      },
    }),

  changeCustomers: (labelId: Id, added: Id[], removed: Id[]) =>
    VipCardApi.editLabelCustomers({
      jsonParam: {
        labelId,
        hashKey: ownKey(),
        addCustIds: added.join(),
        rmCustIds: removed.join(),
      },
    }),
};
