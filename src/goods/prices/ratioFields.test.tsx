// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { PopupHost } from '../../components/popup/PopupHost';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { OverlayHost } from '../../platform/overlay';
import { MallPriceRuleEditItem } from '../mall/MallPriceRuleEditItem';
import { PriceRatioSection } from './PriceRatioSection';
import { AccountingRuleEditView } from './rules/AccountingRuleEditView';

const prices = [{ codeValue: 1, codeName: '零售价' }];
stores.commonStore = { priceScale: 2 } as typeof stores.commonStore;
stores.priceTypeStore = { availablePriceList: prices } as typeof stores.priceTypeStore;

const take = vi.fn();
const ignore = () => undefined;
const change = { onPriceTypeChange: ignore, onPlusChanged: ignore, onPercentChange: take };

afterEach(async () => {
  Toast.dismiss();
  await PopupHost.hide();
  cleanup();
});

test.each([
  [
    'of a price by its class, brand or supplier',
    <PriceRatioSection
      key="1"
      priceRate={{ stdprice1: 2 }}
      availablePriceList={prices}
      onRatioChange={(_key, percent) => take(Number(percent) / 100)}
    />,
  ],
  [
    'of the price in the mall',
    <MallPriceRuleEditItem
      key="2"
      priceTypeName="零售价"
      localPriceList={prices}
      percent={1}
      plus={0}
      {...change}
    />,
  ],
  [
    'of a price that follows from another one',
    <AccountingRuleEditView
      key="3"
      srcPriceType={1}
      ratio={95}
      amount={0}
      onSourceChange={ignore}
      onRatioChange={(percent) => take(percent / 100)}
      onAmountChange={ignore}
    />,
  ],
])('a ratio %s that was typed as a factor is refused', async (_which, field) => {
  render(
    <SafeAreaProvider>
      <OverlayHost />
      {field}
    </SafeAreaProvider>,
  );
  const mall = screen.queryByRole('button', { name: /100%/ });
  if (mall) fireEvent.click(mall);
  for (const typed of ['0.8', '80']) {
    const [input] = await screen.findAllByRole('textbox');
    act(() => input.focus());
    fireEvent.change(input, { target: { value: typed } });
    if (mall) fireEvent.click(screen.getByText(t('confirm')));
    else act(() => input.blur());
    if (typed === '0.8') await screen.findAllByText(t('lowestRatio'));
  }
  await vi.waitFor(() => expect(take).toHaveBeenCalledExactlyOnceWith(0.8));
  take.mockClear();
});
