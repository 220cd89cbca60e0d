/**
 * Starting values for adding a customer: numbers begin at 0 apart from capability, texts are
 * empty, and vxCaption gets an empty string under each key listed here. Its type follows the list,
 * so a new key widens both.
 */
const UNSET_CAPTIONS = [
  'coatSizeId',
  'flag',
  'updatedBy',
  'gender',
  'priceType',
  'avatar',
  'capability',
  'introducerId',
  'createdBy',
  'debtFlag',
  'rank',
  'pantsSizeId',
  'addrId',
  'shopId',
  'staffId',
] as const;

/** The form of a new customer. */
export class CustomerModel {
  userName = '';
  mobile = '';
  gender = 0;
  capability = 2;
  vipFlag = 0;
  score = 0;
  isBindEB = 0;
  staffId = 0;
  birthLunarFlag = 0;
  footSizeId = 0;
  bodyHeight = 0;
  bodyWeight = 0;
  bodyBust = 0;
  bodyWaistline = 0;
  bodyHips = 0;
  vxCaption = Object.fromEntries(UNSET_CAPTIONS.map((key) => [key, ''])) as Record<
    (typeof UNSET_CAPTIONS)[number],
    string
  >;
}
