/** A salesperson on a bill. */
export class StaffItem {
  id?: number = undefined;
  name = '';
  mobile = '';
  code = '';
  /** 1 for staff with an authorisation of their own. */
  isSpecialMode = 0;
  /** Marked in a picker. */
  checked = false;

  constructor(values: Partial<Pick<StaffItem, 'id' | 'name' | 'mobile' | 'code'>> = {}) {
    Object.assign(this, values);
  }

  get userName() {
    return this.name;
  }
}
