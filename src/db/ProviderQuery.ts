import { contains } from './contains';
import { dbConfigure } from './dbConfigure';
import { isIn } from './isIn';
import { selectFrom } from './selectFrom';
import { Provider } from './tables/Provider';

export const ProviderQuery = {
  async getProviderWithID(id: number | string): Promise<Provider | undefined> {
    const [provider] = await ProviderQuery.getProviderWithIDs([id]);
    return provider;
  },

  /** Disabled ones too. */
  getProviderWithIDs(ids: readonly (number | string)[]): Promise<Provider[]> {
    return selectFrom(Provider, 'provider', {
      conditions: [isIn('provider.id', ids.map(Number))],
    });
  },

  /** The last changed first. */
  getProviderItems(
    key?: string,
    limit?: number,
    offset = 0,
    includeDisabled = false,
  ): Promise<Provider[]> {
    const { unitId, shopId, purchaseDiffClientByinvid } = dbConfigure;
    const text = key?.replaceAll('"', '');
    return selectFrom(Provider, 'provider', {
      conditions: [
        { where: 'provider.unitId = :unitId', parameters: { unitId } },
        !includeDisabled && { where: 'provider.flag = 1' },
        purchaseDiffClientByinvid && {
          where: 'provider.shopId = :shopId',
          parameters: { shopId },
        },
        !!text &&
          contains(
            ['provider.name', 'provider.namePy', 'provider.remark', 'provider.telephone'],
            text,
          ),
      ],
      order: { 'provider.updatedDate': 'DESC', 'provider.id': 'DESC' },
      limit,
      offset,
    });
  },
};
