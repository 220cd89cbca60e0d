import { Features } from '../core/rights/Features';
import { Generals } from '../core/rights/Generals';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { Validators } from '../core/texts/Validators';
import { CustomerQuery } from '../db/CustomerQuery';
import { dbConfigure } from '../db/dbConfigure';
import { ProviderQuery } from '../db/ProviderQuery';
import type { Customer } from '../db/tables/Customer';
import { CustomerItem } from './CustomerItem';
import { VipCardApi } from './card/VipCardApi';
import { savedNumber } from './savedNumber';

type Id = number | string;

/** The device of somebody who may not see customers' numbers has only their ends: the server knows. */
async function holderOf(mobile: string): Promise<Customer[]> {
  if (PermissionSvc.hasPermission(Features.customer.checkPhone)) return [];
  const cardNo = savedNumber(mobile);
  if (!Validators.isAnyPhone(cardNo)) return [];
  const reply = await VipCardApi.fetchCustomer({ jsonParam: { cardNo } }).catch(() => undefined);
  const holder = reply?.data?.id && (await CustomerQuery.getCustomerWithID(reply.data.id));
  const { salesDiffClientByinvid, shopId } = dbConfigure;
  return holder && (!salesDiffClientByinvid || holder.shopId === shopId) ? [holder] : [];
}

/** The enabled customers on the device whom a text finds: by a whole number, whoever looks. */
export async function findCustomers(key = '', limit?: number, offset = 0): Promise<Customer[]> {
  const customers = await CustomerQuery.getCustomerItems(key, limit, offset);
  return customers.length || offset ? customers : holderOf(key);
}

/**
 * Finds customers and suppliers among those on the device. Lists hold only enabled ones; by its id
 * a disabled one is found too. Who is unknown comes as a blank record.
 */
export const customerProviderLookup = {
  async fetchCustomerItems(key?: string, limit?: number, offset?: number) {
    return (await findCustomers(key, limit, offset)).map(CustomerItem.ofCustomer);
  },

  async fetchCustomerItem(id: Id) {
    return CustomerItem.ofCustomer(await CustomerQuery.getCustomerWithID(id));
  },

  async fetchProviderItems(key?: string, limit?: number, offset?: number) {
    const providers = await ProviderQuery.getProviderItems(key, limit, offset);
    return providers.map(CustomerItem.ofProvider);
  },

  /** The device of somebody who may not know the suppliers has none: to him they are numbers. */
  async fetchProviderItem(id: Id) {
    const provider = await ProviderQuery.getProviderWithID(id);
    const mayName = PermissionSvc.hasGeneralPermission(Generals.provider);
    return provider || mayName
      ? CustomerItem.ofProvider(provider)
      : new CustomerItem({ id: Number(id) || 0 });
  },

  /** Enabled suppliers in the order of their ids, each once. */
  async fetchProviderItemsByIDs(ids: readonly Id[]) {
    const providers = await ProviderQuery.getProviderWithIDs(ids);
    const enabled = new Map(providers.filter(({ flag }) => flag === 1).map((p) => [p.id, p]));
    return [...new Set(ids.map(Number))].flatMap((id) => {
      const provider = enabled.get(id);
      return provider ? CustomerItem.ofProvider(provider) : [];
    });
  },
};
