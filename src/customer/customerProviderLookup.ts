import { CustomerQuery } from '../db/CustomerQuery';
import { ProviderQuery } from '../db/ProviderQuery';
import { CustomerItem } from './CustomerItem';

type Id = number | string;

/**
 * Finds customers and suppliers among those on the device. Lists hold only enabled ones; by its id
 * a disabled one is found too. Who is unknown comes as a blank record.
 */
export const customerProviderLookup = {
  async fetchCustomerItems(key?: string, limit?: number, offset?: number) {
    const customers = await CustomerQuery.getCustomerItems(key, limit, offset);
    return customers.map(CustomerItem.ofCustomer);
  },

  async fetchCustomerItem(id: Id) {
    return CustomerItem.ofCustomer(await CustomerQuery.getCustomerWithID(id));
  },

  async fetchProviderItems(key?: string, limit?: number, offset?: number) {
    const providers = await ProviderQuery.getProviderItems(key, limit, offset);
    return providers.map(CustomerItem.ofProvider);
  },

  async fetchProviderItem(id: Id) {
    return CustomerItem.ofProvider(await ProviderQuery.getProviderWithID(id));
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
