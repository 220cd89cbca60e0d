/** An activity that takes money off a bill or changes prices, as the till reads it. */
export interface Activity {
  id: number;
  actType: number;
  actName: string;
  /** 1 all goods, 2 all but special offers, 3 those in `spuList`. */
  spuRange: number;
  spuList?: ActivityGoods[];
  netOrgs?: { orgs?: { value: number | string }[] };
}

interface ActivityGoods {
  spuId: number | string;
  /** Of a time-limited discount: what it makes of the price. */
  execVal?: { execType: number | string; execNum?: number | string | null };
}

/** How far a bill reaches an activity. */
export interface MatchedActivity {
  id: number;
  actName: string;
  reachedAct: boolean;
  actMoney?: number;
}
