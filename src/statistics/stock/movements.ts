import { TransfersTypes } from '../../bill/history/transfers/TransfersTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { CustomerBillType } from '../../customer/customerTypes';
import { jumpToSaleBillDetail } from '../../customer/jumpHelper';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CheckPlanDetailStore } from '../../stock/check/CheckPlanDetailStore';
import { ALL_TYPES, MOVEMENT_TITLES } from './movementTitles';
import type { Movement } from './StockSvc';

export { ALL_TYPES };

export const bizTypeItems = () => MOVEMENT_TITLES.map(([key, title]) => ({ key, title: t(title) }));

export const bizTypeName = ({
  bizType,
  vxCaption,
}: Pick<Movement, 'bizType' | 'vxCaption'>): string => {
  const known = MOVEMENT_TITLES.find(([key]) => key === String(bizType));
  return known ? t(known[1]) : (vxCaption?.bizType ?? '');
};

type Navigation = ScreenProps['navigation'];

type Moved = Pick<Movement, 'billId' | 'bizType' | 'kind' | 'shopId'> & {
  tenantSpuId: number | string;
};

const { check, goods, transferIn, transferOut } = Features;

const openTransfer =
  (type: TransfersTypes) =>
  ({ billId: id, kind }: Moved, navigation: Navigation) => {
    const isInChain = kind === 'chainTransfer';
    navigation.push(isInChain ? 'ChainTransfersDetailsScreen' : 'TransfersDetailsScreen', {
      id,
      type,
    });
  };

const openCorrections = ({ tenantSpuId }: Moved, navigation: Navigation) =>
  navigation.push('GoodsStockModifyScreen', { existTenantSpuId: tenantSpuId });

interface Page {
  right?: string;
  open(movement: Moved, navigation: Navigation): void;
}

const PAGES: Record<string, Page> = {
  1112: {
    right: Features.sale.query,
    open: ({ billId, shopId }) =>
      jumpToSaleBillDetail({ billId, shopId, bizType: CustomerBillType.sale1 }),
  },
  1300: {
    right: Features.purchase.query,
    open: ({ billId, shopId }) =>
      jumpToSaleBillDetail({ billId, shopId, bizType: CustomerBillType.purchase1 }),
  },
  3500: {
    right: check.query,
    open: ({ billId }, navigation) =>
      navigation.push('CheckPlanDetailScreen', { store: new CheckPlanDetailStore(billId) }),
  },
  3700: { right: transferOut.query, open: openTransfer(TransfersTypes.OUT) },
  3800: { right: transferIn.query, open: openTransfer(TransfersTypes.IN) },
  3101: { right: goods.query, open: openCorrections },
  3400: { right: goods.query, open: openCorrections },
};

/** Opens what moved the stock; nothing for what has no page, such as a change of season. */
export function openerOf(movement: Moved, navigation: Navigation): (() => void) | undefined {
  const page = movement.billId && PAGES[movement.bizType];
  if (!page) return undefined;
  return () => {
    const isAllowed = !page.right || PermissionSvc.hasPermissionAndShowMessage(page.right);
    if (isAllowed) page.open(movement, navigation);
  };
}
