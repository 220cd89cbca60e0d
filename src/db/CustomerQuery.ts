import { contains } from './contains';
import { DbSvc } from './DbSvc';
import { dbConfigure } from './dbConfigure';
import { selectFrom } from './selectFrom';
import { Customer } from './tables/Customer';

export const CustomerQuery = {
  async getCustomerWithID(id: number | string): Promise<Customer | undefined> {
    const [customer] = await selectFrom(Customer, 'customer', {
      conditions: [{ where: 'customer.id = :id', parameters: { id: Number(id) } }],
    });
    return customer;
  },

  /** The last changed first. */
  getCustomerItems(
    key?: string,
    limit?: number,
    offset = 0,
    includeDisabled = false,
  ): Promise<Customer[]> {
    const { unitId, shopId, salesDiffClientByinvid } = dbConfigure;
    const text = key?.replaceAll('"', '');
    return selectFrom(Customer, 'customer', {
      conditions: [
        { where: 'customer.unitId = :unitId', parameters: { unitId } },
        { where: includeDisabled ? 'customer.flag >= 0' : 'customer.flag = 1' },
        salesDiffClientByinvid && { where: 'customer.shopId = :shopId', parameters: { shopId } },
        !!text &&
          contains(
            ['customer.userName', 'customer.namePy', 'customer.rem', 'customer.mobile'],
            text,
          ),
      ],
      order: { 'customer.updatedDate': 'DESC', 'customer.id': 'DESC' },
      limit,
      offset,
    });
  },

  /** Enabled customers of every shop in the file. */
  async getCustomerCount(): Promise<number> {
    const [{ count }] = await DbSvc.getInstance().preDB.query(
      `SELECT COUNT(*) AS count FROM "${Customer.tableName}" WHERE "flag" = 1`,
    );
    return count;
  },
};
