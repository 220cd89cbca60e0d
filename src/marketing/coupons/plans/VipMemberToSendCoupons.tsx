import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { FormSwitchCell } from '../../../components/form/FormSwitchCell';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { Features } from '../../../core/rights/Features';
import { t } from '../../../core/texts/i18n';
import { spaced } from '../../../core/texts/punctuation';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { CouponRuleList } from './CouponRuleList';
import { DayField } from './DayField';
import { MemberRulePage, type MemberRuleParams } from './MemberRulePage';
import { VipMemberToSendCouponsStore } from './VipMemberToSendCouponsStore';

const MOST_DAYS = 31;

/** On one day of each month customers get coupons: all members the same, or each level its own. */
export const VipMemberToSendCoupons = observer(function VipMemberToSendCoupons(
  props: ScreenProps<MemberRuleParams>,
) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new VipMemberToSendCouponsStore());
  const load = useCallback(() => store.getMemberDayCouponPlan(), [store]);
  const { editable, diffMemberLevels, commonRuleId } = store;
  const lists = store.vipRuleList.filter(
    ({ rankId }) => (rankId !== commonRuleId) === diffMemberLevels,
  );

  function save(isStarted?: boolean) {
    if (isStarted) return store.saveAndStart();
    const { id } = store.data;
    return store.saveRule(id ? { id, flag: store.flag ? 1 : 0 } : {});
  }

  async function toggle() {
    await withLoading(() => store.useRule());
    Toast.success(t(store.flag ? 'openSuccess' : 'stopSuccess'));
    return true;
  }

  return (
    <MemberRulePage
      {...props}
      title={t('memberDayCoupon')}
      store={store}
      right={Features.coupons.rules}
      load={load}
      save={save}
      toggle={toggle}
      canStart
      findFault={() => (store.triggerTime ? undefined : spaced(t('pleaseInput'), t('memberDay')))}
    >
      <DayField
        title={t('memberDay')}
        before={t('everyMonth')}
        after={t('dayOfMonth')}
        value={store.triggerTime}
        most={MOST_DAYS}
        editable={editable}
        fault={t('wholeNumberFromTo', { min: 1, max: MOST_DAYS })}
        onChange={(day) => store.setTriggerTime(day)}
      />
      <FormSwitchCell
        title={t('couponsByLevel')}
        value={diffMemberLevels}
        editable={editable}
        onValueChange={(isOn) => store.updateDiffMemberLevels(isOn)}
      />
      {lists.map(({ rankId, rankName, coupons }) => (
        <CouponRuleList
          key={rankId}
          title={rankName || t('allMembers')}
          coupons={coupons}
          editable={editable}
          navigation={props.navigation}
          onChange={(chosen) => store.setCoupons(rankId, chosen)}
        />
      ))}
      <Text style={styles.note}>{t('memberDayNote')}</Text>
    </MemberRulePage>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    note: { ...texts(theme).note, paddingHorizontal: 20, paddingVertical: 12 },
  });
}
