import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { Features } from '../../../core/rights/Features';
import { t } from '../../../core/texts/i18n';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { CouponRuleList } from './CouponRuleList';
import { CouponRuleResultPreview, PreViewType } from './CouponRuleResultPreview';
import { MemberRulePage, type MemberRuleParams } from './MemberRulePage';
import { VipMemberToSendCouponsStore } from './VipMemberToSendCouponsStore';

/** Whoever becomes a customer gets coupons at once. */
export const NewUserToSendCoupons = observer(function NewUserToSendCoupons(
  props: ScreenProps<MemberRuleParams>,
) {
  const [store] = useState(() => new VipMemberToSendCouponsStore());
  const load = useCallback(() => store.getNewUserCouponPlan(), [store]);
  return (
    <MemberRulePage
      {...props}
      title={t('newUserCoupon')}
      store={store}
      right={Features.coupons.coupons}
      load={load}
      save={() => store.saveNewUserCouponPlan()}
      toggle={() => store.disableNewUserRule()}
      showPreview={() =>
        CouponRuleResultPreview.show({
          type: PreViewType.NEW_USER,
          formData: store.getNewUserFormData(),
        })
      }
    >
      <CouponRuleList
        coupons={store.commonRuleCoupons}
        editable={store.editable}
        couponsType={store.couponsType}
        navigation={props.navigation}
        onChange={(coupons) => store.setCoupons(store.commonRuleId, coupons)}
      />
    </MemberRulePage>
  );
});
