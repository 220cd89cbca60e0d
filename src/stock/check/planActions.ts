import { IconConfigs } from '../../components/icons/IconConfigs';
import type { IconFontProps } from '../../components/icons/IconFont';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { CheckApi } from './CheckApi';
import { CheckPlanDealModal } from './CheckPlanDealModal';
import type { CheckPlanDetailStore } from './CheckPlanDetailStore';
import { PlanState } from './checkPlans';

export interface PlanAction {
  title: TextKey;
  iconConfig: IconFontProps;
  /** One of them is enough. */
  rights: string[];
  /** Tells whether it was done. */
  run(store: CheckPlanDetailStore): Promise<boolean>;
}

export const mayTake = ({ rights }: PlanAction) => rights.some(PermissionSvc.hasPermission);

/** Another shop's plan is looked at, not changed. */
export function isOwnPlan({ isCurrShopOrder }: CheckPlanDetailStore) {
  if (!isCurrShopOrder) Toast.show(t('pleaseSwitchShopToControl'));
  return isCurrShopOrder;
}

async function done(work: () => Promise<unknown>) {
  try {
    await withLoading(work);
    return true;
  } catch (error) {
    showError(error);
    return false;
  }
}

const agrees = (message: string, button: TextKey) =>
  asyncConfirmAlert({ message, confirmBtnTxt: t(button), showCancelBtn: true });

/** Who processes a plan for a brand or the whole shop hears first what that writes off. */
async function acceptsUncounted({ planID, clearsUncounted }: CheckPlanDetailStore) {
  if (!clearsUncounted) return true;
  const { data } = await withLoading(() =>
    CheckApi.fetchUnCheckGoods({ jsonParam: { planId: planID }, pageNo: 1, pageSize: 1 }),
  );
  if (!data.total) return true;
  const { unCheckNum: num } = data.sum ?? {};
  const message =
    num === undefined ? t('unCheckWarnHidden') : t('unCheckWarn', { styles: data.total, num });
  return agrees(message, 'solve');
}

const askForDay = () =>
  new Promise<string>((resolve) => {
    CheckPlanDealModal.show(resolve);
  });

export const deal: PlanAction = {
  title: 'solve',
  iconConfig: IconConfigs.billEditRed,
  rights: [Features.check.deal],
  async run(store) {
    if (!isOwnPlan(store)) return false;
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.check.deal)) return false;
    const { seen } = store;
    try {
      if (!(await acceptsUncounted(store))) return false;
    } catch (error) {
      showError(error);
      return false;
    }
    const day = await askForDay();
    return done(() => store.deal(seen, day));
  },
};

const cancel: PlanAction = {
  title: 'cancellation',
  iconConfig: IconConfigs.billInvalidRed,
  // Who counts may end what he began, and who processes decides about it anyway.
  rights: [Features.check.add, Features.check.deal],
  async run(store) {
    if (!isOwnPlan(store)) return false;
    if (!mayTake(cancel)) {
      Toast.show(PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE);
      return false;
    }
    const { seen } = store;
    if (!(await agrees(t('isCancelCheckPlan'), 'cancellation'))) return false;
    return done(() => store.cancel(seen));
  },
};

const rollBack: PlanAction = {
  title: 'rollback',
  iconConfig: IconConfigs.rollback,
  rights: [Features.check.rollback],
  async run(store) {
    if (!isOwnPlan(store)) return false;
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.check.rollback)) return false;
    const { seen } = store;
    if (!(await agrees(t('rollbackCheckPlan'), 'rollback'))) return false;
    return done(() => store.rollBack(seen));
  },
};

const copy: PlanAction = {
  title: 'copy',
  iconConfig: IconConfigs.copyRed,
  rights: [Features.check.add],
  async run(store) {
    if (!isOwnPlan(store)) return false;
    if (!PermissionSvc.hasPermission(Features.check.add)) {
      Toast.show(t('hasNoPermission'));
      return false;
    }
    const { seen } = store;
    if (!(await agrees(t('copyCanceledPlanTips'), 'confirm'))) return false;
    const isCopied = await done(() => store.copy(seen));
    if (isCopied) Toast.success(t('copySuccess'));
    return isCopied;
  },
};

const ACTIONS: Record<number, PlanAction[]> = {
  [PlanState.open]: [deal, cancel],
  [PlanState.processed]: [rollBack],
  [PlanState.cancelled]: [copy],
};

/** What the state of a plan allows. */
export const planActions = (flag?: number): PlanAction[] => ACTIONS[flag ?? 0] ?? [];
