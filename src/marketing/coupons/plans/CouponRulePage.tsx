/*
 * Frames the form of a coupon rule with a save button below and a start or stop action above. Both
 * pass the same gates in order: end the input, check the permission, look for a fault, then run
 * the request in work, which lets one run at a time. Saving leaves the page, while starting or
 * stopping stays on it. The form itself comes as children and shares the store with this frame.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useCallback, useRef } from 'react';
import { endEditing } from '../../../components/form/endEditing';
import { FormFooter } from '../../../components/form/FormFooter';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { t } from '../../../core/texts/i18n';
import { track } from '../../../core/usage/track';
import { useDuoNewbieActivity } from '../../../duo/useDuoNewbieActivity';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { CouponRuleStore } from './CouponRuleStore';
import { RulePage } from './RulePage';

interface Props extends Pick<ScreenProps, 'navigation' | 'route'> {
  store: CouponRuleStore;
  title: string;
  children: ReactNode;
}

/**
 * Tells the user why when the right is missing, so callers just return on false.
 */
const mayChange = () =>
  PermissionSvc.hasPermissionAndShowMessage(Features.coupons.rules, t('notAutoSendPre'));

/** The page of a rule for sales or recharges: saved below, started and stopped at the top. */
export const CouponRulePage = observer(function CouponRulePage(props: Props) {
  const { navigation, route, store, title, children } = props;
  const page = useDuoNewbieActivity();
  // A ref changes at once, without waiting for a new drawing, so a second tap right after the
  // first already finds it set.
  const isBusy = useRef(false);
  // Keeps its identity as long as the store is the same, so that RulePage doesn't get a new
  // function at each drawing.
  const load = useCallback(() => store.load(), [store]);
  const isEditable = store.plans.applicableEditable;

  // Runs one request with a loading text and shows the text it resolves to. A call during another
  // is dropped, not queued.
  async function work(deed: () => Promise<string>, text: string, isStaying = false) {
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      Toast.success(await withLoading(deed, text));
      // The user may have left while the request ran; going back then would close whatever page is
      // open now.
      if (page.valid() && !isStaying) navigation.goBack();
    } catch (error) {
      if (page.valid()) showError(error);
    } finally {
      // Released after failures too, otherwise one failed save would block both buttons for as
      // long as the page lives.
      isBusy.current = false;
    }
  }

  function save() {
    endEditing();
    if (!mayChange()) return;
    const fault = store.findFault();
    if (fault) return Toast.show(fault);
    work(async () => {
      await store.save();
      return t('saveSuccess');
    }, t('isSaving'));
  }

  function toggle() {
    endEditing();
    if (!mayChange()) return;
    // Read before anything is sent, because the toggle changes the flag and the texts below must
    // tell what was asked for.
    const isActive = store.flag === 1;
    // What was just entered is what starts.
    const isChanged = !isActive && store.dataHasEdit;
    // Stopping needs no valid form: entries are then neither checked nor saved, and remain as
    // edits.
    const fault = isChanged && store.findFault();
    if (fault) return Toast.show(fault);
    const kind = store.kind === 'recharge' ? '充值' : '消费';
    track('UA_COUPON', { edType: `${isActive ? '停用' : '启用'}${kind}规则` });
    work(
      async () => {
        // The save comes first, so that the rule doesn't start with its former content. If the
        // start then fails, the save stands and has cleared dataHasEdit, so another try just
        // starts it.
        if (isChanged) await store.save();
        return t((await store.toggle()) ? 'openSuccess' : 'stopSuccess');
      },
      t(isActive ? 'stopping' : 'starting'),
      true,
    );
  }

  // The action needs an id, as a plan that was never saved can't be started. Its label follows the
  // flag, which the store turns over after each toggle.
  return (
    <RulePage
      {...{ navigation, route, store, title, load }}
      action={
        store.id && isEditable
          ? { text: t(store.flag === 1 ? 'stopUsing' : 'startUse'), onPress: toggle }
          : undefined
      }
      footer={isEditable ? <FormFooter text={t('save')} onClick={save} /> : undefined}
    >
      {children}
    </RulePage>
  );
});
