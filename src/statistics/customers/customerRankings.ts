import { figureText } from '../../core/texts/figureText';
import type { TextKey } from '../../core/texts/i18n';
import { reportMoney } from '../reportMoney';
import type { PersonFigure, RankedPerson } from '../reportRows';
import { StatisticsApi } from '../StatisticsApi';

/** By what customers are ranked. */
export enum SortType {
  Purchase = 'Purchase',
  Recharge = 'Recharge',
  Score = 'Score',
}

interface Figure {
  /** A field of the rows or of the sums. */
  key: PersonFigure;
  title: TextKey;
  text?: (row: Partial<RankedPerson>) => string;
}

interface Ranking {
  title: TextKey;
  order: PersonFigure;
  columns: Figure[];
  totals: Figure[];
  fetch: typeof StatisticsApi.fetchCustomersBySales;
}

const numberText = (number: unknown) => figureText(Number(number) || 0);

const money = (key: PersonFigure, title: TextKey): Figure => ({
  key,
  title,
  text: (row) => reportMoney(row[key]),
});

export const RANKINGS: Record<SortType, Ranking> = {
  [SortType.Purchase]: {
    title: 'purchaseSort',
    order: 'totalMoney',
    columns: [
      { key: 'totalNum', title: 'buyNumber' },
      money('totalMoney', 'moneySpent'),
      { key: 'salesCount', title: 'consumptionCount' },
      {
        key: 'avgTransValue',
        title: 'cusSimPrice',
        text: (row) => (row.salesCount ? reportMoney(row.avgTransValue) : '-'),
      },
    ],
    totals: [
      { key: 'totalNum', title: 'totalConsumptionUnit' },
      money('totalMoney', 'totalPurchaseMoney'),
    ],
    fetch: StatisticsApi.fetchCustomersBySales,
  },
  [SortType.Recharge]: {
    title: 'rechargeSort',
    order: 'recharge',
    columns: [
      money('recharge', 'moneyRecharged'),
      money('giftsMoney', 'moneyGiven'),
      money('cashBackMoney', 'moneyRebate'),
      money('receiveMoney', 'debtsCollected'),
      money('cardRechargeMoney', 'openCardMoney'),
    ],
    totals: [
      money('recharge', 'rechargePayMoneySum'),
      money('receiveMoney', 'totalActualReceivedAmount'),
      money('cardRechargeMoney', 'openCardPriceSum'),
      money('giftsMoney', 'rechargePriceGiftSum'),
      money('cashBackMoney', 'moneyRebate'),
      money('recFavorMoney', 'totalPaymentDiscountAmount'),
    ],
    fetch: StatisticsApi.fetchCustomersByRecharge,
  },
  [SortType.Score]: {
    title: 'scoreSort',
    order: 'balScore',
    columns: [
      { key: 'balScore', title: 'availScore' },
      { key: 'gainedScore', title: 'sendScore' },
      { key: 'exchangeScore', title: 'scoreDeduction' },
      { key: 'omcExchangeScore', title: 'mallExchange' },
    ],
    totals: [
      { key: 'balScore', title: 'totalAvailScore' },
      { key: 'gainedScore', title: 'totalSendScore' },
      { key: 'exchangeScore', title: 'totalScoreDeduction' },
      { key: 'omcExchangeScore', title: 'totalMallExchange' },
    ],
    fetch: StatisticsApi.fetchCustomersByScore,
  },
};

export const cellText = ({ key, text }: Figure, row: Partial<RankedPerson>) =>
  text?.(row) ?? numberText(row[key]);
