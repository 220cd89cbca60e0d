import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { DebouncedTouchable } from '../../../components/form/DebouncedTouchable';
import { endEditing } from '../../../components/form/endEditing';
import { NewbieTaskManager } from '../../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../../components/guide/newbie/NewbieTaskWrapper';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { t } from '../../../core/texts/i18n';
import { useDuoNewbieActivity } from '../../../duo/useDuoNewbieActivity';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { KZError } from '../../../net/KZError';
import { ApplicableShop } from './ApplicableShop';
import type { ConsumerToSendCouponsStore } from './ConsumerToSendCouponsStore';
import { RulePage } from './RulePage';
import type { VipMemberToSendCouponsStore } from './VipMemberToSendCouponsStore';

export interface MemberRuleParams {
  /** Knows the states of all rules, for the page before. */
  store?: ConsumerToSendCouponsStore;
  /** The page before has more to read again. */
  callback?: () => void;
}

interface Props extends Pick<ScreenProps<MemberRuleParams>, 'navigation' | 'route'> {
  title: string;
  store: VipMemberToSendCouponsStore;
  /** Whoever changes the rule needs it. */
  right: string;
  load: () => Promise<unknown>;
  save: (isStarted?: boolean) => Promise<unknown>;
  /** Starts or stops the rule; false when the user thought better of it. */
  toggle: () => Promise<unknown>;
  /** The top of the page starts a stopped rule too; the others start with their save. */
  canStart?: boolean;
  /** Why the rule can't be saved. */
  findFault?: () => string | undefined;
  showPreview?: () => void;
  children: ReactNode;
}

/** The page of a rule that gives coupons to members on a day of their own. */
export const MemberRulePage = observer(function MemberRulePage(props: Props) {
  const { navigation, route, title, store, right, load, children, canStart } = props;
  const { store: plans, callback } = route.params ?? {};
  const styles = withPropsStyles(useTheme(), getStyles);
  const page = useDuoNewbieActivity();
  const isBusy = useRef(false);
  const { editable, flag, data } = store;
  useEffect(() => () => store.removeObserver(), [store]);

  const mayChange = () => PermissionSvc.hasPermissionAndShowMessage(right, t('notAutoSendPre'));

  async function tellPageBefore() {
    await plans?.planChanged();
    callback?.();
  }

  async function fail(error: KZError) {
    if (!page.valid()) return;
    // Without an answer of the server what was typed is all there is.
    if (!error.extErrorInfo) return showError(error);
    await tellPageBefore();
    await asyncConfirmAlert({ message: error.message });
    store.setDataHasEdit(false);
    await withLoading(load).catch(showError);
  }

  async function save(isStarted = false) {
    const fault = props.findFault?.() ?? (store.plannedCoupons.length ? '' : t('pleaseSelCoupon'));
    if (fault) return Toast.show(fault);
    try {
      if (!(await withLoading(() => store.checkCoupon()))) return;
    } catch (error) {
      return showError(error);
    }
    try {
      await withLoading(() => props.save(isStarted), t('isSaving'));
    } catch (error) {
      return fail(error as KZError);
    }
    Toast.success(t('saveSuccess'));
    await tellPageBefore();
    if (page.valid()) navigation.goBack();
    if (route.name === 'NewUserToSendCoupons') {
      NewbieTaskManager.shared().report('createMemberRegisterPlanSaveAndEnable');
    }
  }

  async function toggle() {
    // What was just entered is what starts.
    if (!flag && store.dataHasEdit) return save(true);
    const isDone = await props.toggle();
    if (isDone === false || isDone === undefined) return;
    await tellPageBefore();
  }

  async function once(deed: () => Promise<unknown>) {
    endEditing();
    if (isBusy.current || !mayChange()) return;
    isBusy.current = true;
    await deed().catch(showError);
    isBusy.current = false;
  }

  const canSwitch = editable && Boolean(data.id) && (flag || canStart);
  return (
    <RulePage
      {...{ navigation, route, title, store, load }}
      action={
        canSwitch
          ? { text: t(flag ? 'stopUsing' : 'startUse'), onPress: () => once(toggle) }
          : undefined
      }
      footer={
        editable ? (
          <View style={styles.footer}>
            {props.showPreview ? (
              <DebouncedTouchable
                style={styles.preview}
                accessibilityRole="button"
                onPress={() => {
                  endEditing();
                  props.showPreview?.();
                }}
              >
                <Text style={styles.previewText}>{t('effectPreview')}</Text>
              </DebouncedTouchable>
            ) : null}
            <NewbieTaskWrapper
              taskStepKey="createMemberRegisterPlanSaveAndEnable"
              isAbove
              autoDone={false}
              style={styles.save}
            >
              <ConfirmButton
                text={t(canStart ? 'save' : 'saveAndEnable')}
                onClick={() => once(save)}
              />
            </NewbieTaskWrapper>
          </View>
        ) : undefined
      }
    >
      <ApplicableShop
        editable={editable}
        applicableAll={store.applicableAll}
        onChange={(isForAll) => store.updateApplicableAll(isForAll)}
      />
      {children}
    </RulePage>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    footer: { flexDirection: 'row', gap: 12, padding: 16 },
    preview: {
      width: 120,
      height: 44,
      borderRadius: 22,
      borderWidth: 1,
      alignItems: 'center',
      justifyContent: 'center',
      borderColor: colors.qk_orangeTagColor,
    },
    previewText: { ...texts(theme).body, color: colors.qk_orangeTagColor },
    save: { flex: 1 },
  });
}
