import { contains } from './contains';
import { dbConfigure } from './dbConfigure';
import { selectFrom } from './selectFrom';
import { Staff } from './tables/Staff';

const named = (key?: string) =>
  !!key && contains(['staff.userName', 'staff.nickName', 'staff.mobile', 'staff.namePy'], key);

export const StaffQuery = {
  async getStaffWithID(id: number | string): Promise<Staff | undefined> {
    const [staff] = await selectFrom(Staff, 'staff', {
      conditions: [{ where: 'staff.id = :id', parameters: { id: Number(id) } }],
    });
    return staff;
  },

  /** Active staff, the last changed first; of all shops of the unit when `sameShop` is false. */
  getStaffItems(key?: string, sameShop = true, limit?: number, offset = 0): Promise<Staff[]> {
    const { unitId, shopId } = dbConfigure;
    return selectFrom(Staff, 'staff', {
      conditions: [
        { where: 'staff.unitId = :unitId AND staff.flag = 1', parameters: { unitId } },
        sameShop && { where: 'staff.shopId = :shopId', parameters: { shopId } },
        named(key),
      ],
      order: { 'staff.updatedDate': 'DESC', 'staff.id': 'DESC' },
      limit,
      offset,
    });
  },

  /** Whose name stands on bills of the unit's shops: the staff, and after it who has left. */
  getFormerToo(key?: string, limit?: number, offset = 0): Promise<Staff[]> {
    const { unitId } = dbConfigure;
    return selectFrom(Staff, 'staff', {
      conditions: [{ where: 'staff.unitId = :unitId', parameters: { unitId } }, named(key)],
      order: { 'staff.flag': 'DESC', 'staff.updatedDate': 'DESC', 'staff.id': 'DESC' },
      limit,
      offset,
    });
  },
};
