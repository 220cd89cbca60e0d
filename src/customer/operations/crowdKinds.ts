import type { IconName } from '../../components/icons/IconFontSet';
import { type Gradient, GradientColors } from '../../components/theme/ThemeKit';
import { type TextKey, t } from '../../core/texts/i18n';

/** The kinds of crowds: those of the server by its own names, and those that a shop makes. */
export const CustomerType = {
  CustomerTypeForBirthday: 'birthday',
  CustomerTypeForCouponExpiring: 'couponExpiring',
  CustomerTypeForPotential: 'potential',
  CustomerTypeForNewTrade: 'newTrade',
  CustomerTypeForActive: 'active',
  CustomerTypeForInactive: 'inactive',
  CustomerTypeForChurn: 'churn',
  CustomerTypeForCus: 'custom',
} as const;

export type CustomerType = (typeof CustomerType)[keyof typeof CustomerType];

/** A crowd in the list of them, which its own page takes over. */
export interface CrowdItem {
  type: CustomerType;
  title: string;
  detail: string;
  iconName: IconName;
  iconBackgroundColor: Gradient;
  /** How many customers are in it, once it is known. */
  number?: number;
  /** That of a crowd of the shop. */
  id?: number;
}

interface SystemCrowd extends Omit<CrowdItem, 'title' | 'detail'> {
  title: TextKey;
  detail: TextKey;
}

const { blue, green, pink, purple, red, yellow } = GradientColors;

const SYSTEM_CROWDS: SystemCrowd[] = [
  {
    type: CustomerType.CustomerTypeForBirthday,
    iconName: 'home-calendar',
    title: 'birthdayCrowd',
    detail: 'birthdayCrowdTip',
    iconBackgroundColor: pink,
  },
  {
    type: CustomerType.CustomerTypeForCouponExpiring,
    iconName: 'youhuiquandaoqikehu-youhuiquandaoqitongzhi',
    title: 'couponExpiringCrowd',
    detail: 'couponExpiringCrowdTip',
    iconBackgroundColor: purple,
  },
  {
    type: CustomerType.CustomerTypeForPotential,
    iconName: 'kehuyunying-qianlikehu',
    title: 'potentialCrowd',
    detail: 'potentialCrowdTip',
    iconBackgroundColor: blue,
  },
  {
    type: CustomerType.CustomerTypeForNewTrade,
    iconName: 'shouye-maihuo',
    title: 'newTradeCrowd',
    detail: 'newTradeCrowdTip',
    iconBackgroundColor: green,
  },
  {
    type: CustomerType.CustomerTypeForActive,
    iconName: 'shouye-kehu',
    title: 'activeCrowd',
    detail: 'activeCrowdTip',
    iconBackgroundColor: purple,
  },
  {
    type: CustomerType.CustomerTypeForInactive,
    iconName: 'ic_time',
    title: 'inactiveCrowd',
    detail: 'inactiveCrowdTip',
    iconBackgroundColor: yellow,
  },
  {
    type: CustomerType.CustomerTypeForChurn,
    iconName: 'ic_warning',
    title: 'churnCrowd',
    detail: 'churnCrowdTip',
    iconBackgroundColor: red,
  },
];

const itemOf = ({ title, detail, ...crowd }: SystemCrowd): CrowdItem => ({
  ...crowd,
  title: t(title),
  detail: t(detail),
});

/** The crowds of the server in the user's language. */
export const systemCrowds = () => SYSTEM_CROWDS.map(itemOf);

export const crowdItem = (type: CustomerType) =>
  systemCrowds().find((crowd) => crowd.type === type);

/** The server's method that lists the customers of such a crowd. */
export const crowdMethods: Record<CustomerType, string> = {
  birthday: 'vx-rofa-customerOperations-birthday-custList',
  couponExpiring: 'vx-rofa-customerOperations-couponExpiringCustList',
  potential: 'vx-rofa-customerOperations-potentialCustList',
  newTrade: 'vx-rofa-customerOperations-newTradeCustList',
  active: 'vx-rofa-customerOperations-activeCustList',
  inactive: 'vx-rofa-customerOperations-inactiveCustList',
  churn: 'vx-rofa-customerOperations-churnCustList',
  custom: 'vx-rofa-customerOperations-listCustByRule',
};
