import { observer } from 'mobx-react-lite';
import { Fragment, type ReactNode } from 'react';
import { View } from 'react-native';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { t } from '../../core/texts/i18n';
import { counted } from '../../core/texts/punctuation';
import type { PayItem } from '../payment/payItems';
import { ScanPayGuard } from '../payment/ScanPayGuard';
import { AccountIconTypeForChanId } from './accounts/AccountIconTypeForChanId';
import { OnlinePayNoticeView } from './accounts/OnlinePayNoticeView';
import { OtherPayWays } from './accounts/OtherPayWays';
import { ScanControlledPayingItemCell } from './accounts/ScanControlledPayingItemCell';
import type { BillPayingScreenStore } from './BillPayingScreenStore';
import { giveChange } from './change/giveChange';
import { isSaleBill } from './isSaleBill';
import { Repayment } from './Repayment';
import { StoredValueOrGiftPayment } from './stored/StoredValueOrGiftPayment';

const CASH = 12;

interface Props {
  page: BillPayingScreenStore;
  onPay: (change: number) => void;
}

/** The shop's accounts and the customer's own money, with what each of them pays. */
export const PayingAccounts = observer(function PayingAccounts({ page, onPay }: Props) {
  const { bill, scanPayItems } = page;
  const isSold = page.isSold;

  return (
    <View>
      {scanPayItems.length > 1 ? <OnlinePayNoticeView /> : null}
      {bill.accounts.items.map((item, index) => {
        const { id, name, defaultFlag, chanId, acctType } = item.account;
        return (
          <Fragment key={id}>
            <AccountStep item={index ? undefined : item}>
              <ScanControlledPayingItemCell
                title={defaultFlag === 1 ? name + counted(t('default').toLowerCase()) : name}
                iconType={AccountIconTypeForChanId(chanId)}
                item={item}
                placeholder={t('hintInputAmount')}
                scanPayAccount={ScanPayGuard.isScanPayAccount(item.account)}
                canBeNegative={false}
                onCalculate={
                  isSold && !bill.isReturn && acctType === CASH
                    ? () => giveChange(page, item, onPay)
                    : undefined
                }
                onChange={(amount) => page.setAmount(item, amount)}
                onChangeEnd={() => page.amountTyped()}
                onTitlePress={() => {
                  if (!index) NewbieTaskManager.shared().report('createSalesBillSelPayAccount');
                  return page.moveTo(item);
                }}
                onAmountPress={() => page.tapAmount(item)}
              />
            </AccountStep>
            <SeparatorLine />
          </Fragment>
        );
      })}
      <OtherPayWays accounts={bill.accounts} />
      {isSaleBill(bill) ? (
        <>
          {bill.storedPayment.models.map((model) => (
            <Fragment key={model.type}>
              <StoredValueOrGiftPayment
                store={bill}
                model={model}
                onChange={(amount) => page.payStored(model, amount)}
                onFill={() => page.fillStoredMoney(model)}
              />
              <SeparatorLine />
            </Fragment>
          ))}
          <Repayment bill={bill} />
        </>
      ) : null}
    </View>
  );
});

/** Somebody who pays for the first time is shown how the money gets onto an account, or how less does. */
const AccountStep = observer(function AccountStep(props: { item?: PayItem; children: ReactNode }) {
  const { item, children } = props;
  if (!item) return children;
  const step = item.value ? 'createSalesBillInputPayAmount' : 'createSalesBillSelPayAccount';
  return (
    <NewbieTaskWrapper taskStepKey={step} autoDone={false}>
      {children}
    </NewbieTaskWrapper>
  );
});
