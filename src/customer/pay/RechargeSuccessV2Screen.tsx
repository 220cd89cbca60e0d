/*
 * Shows the shared success page for a recharge: billType picks the print and the showcase row,
 * form the page for another one.
 */
import type { BillResult } from '../../bill/editor/BillResult';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PaymentSuccessPage } from './PaymentSuccessPage';

export const RechargeSuccessV2Screen = (props: ScreenProps<{ data: BillResult }>) => (
  <PaymentSuccessPage
    {...props}
    billType="recharge"
    title={t('rechargeSuccess')}
    form="RechargeV2Screen"
  />
);
