import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { FormRadioCell } from '../../../components/form/FormRadioCell';
import { Features } from '../../../core/rights/Features';
import { t } from '../../../core/texts/i18n';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { CouponRuleList } from './CouponRuleList';
import { CouponRuleResultPreview, PreViewType } from './CouponRuleResultPreview';
import { DayField } from './DayField';
import { MemberRulePage, type MemberRuleParams } from './MemberRulePage';
import { EventPeriodUnit, VipMemberToSendCouponsStore } from './VipMemberToSendCouponsStore';

const MOST_DAYS = 99;

/** Customers get coupons some days before their birthday, or before its week or month. */
export const BirthdayToSendCoupons = observer(function BirthdayToSendCoupons(
  props: ScreenProps<MemberRuleParams>,
) {
  const [store] = useState(() => new VipMemberToSendCouponsStore());
  const load = useCallback(() => store.getBirthdayCouponPlan(), [store]);
  const { editable, eventPeriodUnit, triggerTime } = store;
  return (
    <MemberRulePage
      {...props}
      title={t('birthdayCoupon')}
      store={store}
      right={Features.coupons.rules}
      load={load}
      save={() => store.saveBirthdayCouponPlan()}
      toggle={() => store.disableBirthdayRule()}
      showPreview={() =>
        CouponRuleResultPreview.show({
          type: PreViewType.BIRTH,
          formData: store.getBirthdayFormData(),
        })
      }
    >
      <FormRadioCell
        title={t('birthdayPeriod')}
        selectedItem={eventPeriodUnit}
        options={[
          { key: EventPeriodUnit.Day, title: t('birthCurDay') },
          { key: EventPeriodUnit.Week, title: t('birthCurWeek') },
          { key: EventPeriodUnit.Month, title: t('birthCurMonth') },
        ]}
        disable={!editable}
        onValueChanged={(unit) => store.setEventPeriodUnit(unit)}
      />
      <DayField
        title={t('sendTime')}
        before={t('advance')}
        after={t('sendDaysTip')}
        value={triggerTime}
        most={MOST_DAYS}
        editable={editable}
        fault={t('wholeNumberFromTo', { min: 1, max: MOST_DAYS })}
        onChange={(days) => store.setTriggerTime(days)}
      />
      <CouponRuleList
        coupons={store.commonRuleCoupons}
        editable={editable}
        couponsType={store.couponsType}
        navigation={props.navigation}
        onChange={(coupons) => store.setCoupons(store.commonRuleId, coupons)}
      />
    </MemberRulePage>
  );
});
