/** Numbers that every record with a field of this name has. */
type Numbers =
  | 'backNum'
  | 'balance'
  | 'couponNum'
  | 'dealMarketPrice'
  | 'deliverNum'
  | 'diffNum'
  | 'due'
  | 'giftPaid'
  | 'money'
  | 'payMoney'
  | 'proposalNum'
  | 'purPrice'
  | 'rechargeMoney'
  | 'salesNum'
  | 'score'
  | 'stdprice1'
  | 'storedPaid'
  | 'totalAskNum'
  | 'totalMoney'
  | 'totalNum'
  | 'totalTimes'
  | 'usedScore'
  | 'verified';

/** Numbers that some records lack, such as those of older shops. */
type MissingNumbers =
  | 'actMoney'
  | 'actualTotalMoveNum'
  | 'agreedMoney'
  | 'annualRent'
  | 'cashTaken'
  | 'coupMoney'
  | 'couponMoney'
  | 'creditPaid'
  | 'depositUsed'
  | 'dueAlone'
  | 'favorMoney'
  | 'giftMoney'
  | 'giftsLess'
  | 'giftsMoney'
  | 'giftsScore'
  | 'goodsMoney'
  | 'grantNum'
  | 'grouponPaid'
  | 'lapsed'
  | 'otherCost'
  | 'paidDebt'
  | 'prepaid'
  | 'profitLose'
  | 'scanNum'
  | 'scoreLess'
  | 'scoreMoney'
  | 'sentNum'
  | 'stdprice2'
  | 'stdprice3'
  | 'stdprice4'
  | 'stdprice5'
  | 'tagPrice'
  | 'timesCardDeductionMoney'
  | 'timesCardDeductionNum'
  | 'totalQuantity'
  | 'usedMoney';

/** Days and moments as text, and the numbers of bills. */
type Texts = 'askDate' | 'billNo' | 'bizDate' | 'endDate' | 'issueDate' | 'proDate' | 'startDate';

type MissingTexts =
  | 'arrivalTime'
  | 'birthday'
  | 'effectiveDate'
  | 'effectiveDateEnd'
  | 'expectDate'
  | 'expiresDate'
  | 'followUpDate'
  | 'listedDate'
  | 'marketDate'
  | 'planDate'
  | 'receivedDate'
  | 'referredDate'
  | 'remindedDate'
  | 'saleEndDate'
  | 'svipFrom'
  | 'svipTo';

/** A name of money, pieces or days means the same in every record. */
export type FieldTypes = Record<Numbers, number> &
  Record<Texts, string> &
  Partial<Record<MissingNumbers, number> & Record<MissingTexts, string>>;
