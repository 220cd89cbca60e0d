import accounts from './ja/accounts';
import activities from './ja/activities';
import aiFeatures from './ja/aiFeatures';
import askingUpstream from './ja/askingUpstream';
import assistant from './ja/assistant';
import bill from './ja/bill';
import chainStockIn from './ja/chainStockIn';
import components from './ja/components';
import core from './ja/core';
import couponRules from './ja/couponRules';
import coupons from './ja/coupons';
import customer from './ja/customer';
import customerCare from './ja/customerCare';
import customerFile from './ja/customerFile';
import deviceSetup from './ja/deviceSetup';
import finance from './ja/finance';
import firstSteps from './ja/firstSteps';
import getGoods from './ja/getGoods';
import goods from './ja/goods';
import goodsAnalysis from './ja/goodsAnalysis';
import goodsBatch from './ja/goodsBatch';
import goodsEditor from './ja/goodsEditor';
import goodsFigures from './ja/goodsFigures';
import goodsStock from './ja/goodsStock';
import history from './ja/history';
import home from './ja/home';
import joining from './ja/joining';
import login from './ja/login';
import marketing from './ja/marketing';
import memberships from './ja/memberships';
import message from './ja/message';
import navigation from './ja/navigation';
import onlinePay from './ja/onlinePay';
import operations from './ja/operations';
import orders from './ja/orders';
import othersChanges from './ja/othersChanges';
import ownSettings from './ja/ownSettings';
import print from './ja/print';
import printers from './ja/printers';
import promotions from './ja/promotions';
import purchase from './ja/purchase';
import rebates from './ja/rebates';
import referral from './ja/referral';
import savedBill from './ja/savedBill';
import scanners from './ja/scanners';
import scanStorage from './ja/scanStorage';
import settings from './ja/settings';
import smartTags from './ja/smartTags';
import staff from './ja/staff';
import start from './ja/start';
import statistics from './ja/statistics';
import stickers from './ja/stickers';
import stockCheck from './ja/stockCheck';
import stockFigures from './ja/stockFigures';
import ticket from './ja/ticket';

export default {
  ...aiFeatures,
  ...assistant,
  ...joining,
  ...getGoods,
  ...firstSteps,
  ...goodsFigures,
  ...stockFigures,
  ...smartTags,
  ...onlinePay,
  ...accounts,
  ...othersChanges,
  ...ownSettings,
  ...activities,
  ...orders,
  ...print,
  ...printers,
  ...purchase,
  ...savedBill,
  ...marketing,
  ...referral,
  ...promotions,
  ...rebates,
  ...memberships,
  ...message,
  ...askingUpstream,
  ...operations,
  ...bill,
  ...chainStockIn,
  ...components,
  ...core,
  ...couponRules,
  ...coupons,
  ...goodsAnalysis,
  ...goodsBatch,
  ...scanners,
  ...scanStorage,
  ...customer,
  ...customerFile,
  ...customerCare,
  ...deviceSetup,
  ...finance,
  ...goods,
  ...goodsEditor,
  ...goodsStock,
  ...history,
  ...home,
  ...login,
  ...navigation,
  ...settings,
  ...staff,
  ...start,
  ...stockCheck,
  ...ticket,
  ...statistics,
  ...stickers,
};
