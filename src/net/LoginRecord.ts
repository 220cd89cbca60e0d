/** Who is logged in, as the server says it. Lists of ids and codes are joined by ",". */
export interface LoginRecord {
  userId: number;
  userName: string;
  loginName: string;
  mobile: string;
  /** The account's name at the configuration centre. */
  deviceNo: string;
  /** The enterprise number. */
  uniCode: string;
  /** The number of the account within it. */
  partialCode?: string;
  tenantId: number;
  unitId: number;
  shopId: number;
  shopName: string;
  roleIds: string;
  /** Absent for somebody without a position. */
  roleCodes?: string;
  roleNames: string;
  sessionId: string;
  loginTime: string;
  extProps?: {
    /** Above 0 when the user has chosen one. */
    commonIndustry?: number;
    /** 1 for accounts that show the application on sample shops. */
    demoFlag?: number;
    /** 1 for who only buys from wholesalers. */
    freeFlag?: number;
  };
}
