import accounts from './zhHansCn/accounts';
import activities from './zhHansCn/activities';
import aiFeatures from './zhHansCn/aiFeatures';
import askingUpstream from './zhHansCn/askingUpstream';
import assistant from './zhHansCn/assistant';
import bill from './zhHansCn/bill';
import chainStockIn from './zhHansCn/chainStockIn';
import components from './zhHansCn/components';
import core from './zhHansCn/core';
import couponRules from './zhHansCn/couponRules';
import coupons from './zhHansCn/coupons';
import customer from './zhHansCn/customer';
import customerCare from './zhHansCn/customerCare';
import customerFile from './zhHansCn/customerFile';
import deviceSetup from './zhHansCn/deviceSetup';
import finance from './zhHansCn/finance';
import firstSteps from './zhHansCn/firstSteps';
import getGoods from './zhHansCn/getGoods';
import goods from './zhHansCn/goods';
import goodsAnalysis from './zhHansCn/goodsAnalysis';
import goodsBatch from './zhHansCn/goodsBatch';
import goodsEditor from './zhHansCn/goodsEditor';
import goodsFigures from './zhHansCn/goodsFigures';
import goodsStock from './zhHansCn/goodsStock';
import history from './zhHansCn/history';
import home from './zhHansCn/home';
import joining from './zhHansCn/joining';
import login from './zhHansCn/login';
import marketing from './zhHansCn/marketing';
import memberships from './zhHansCn/memberships';
import message from './zhHansCn/message';
import navigation from './zhHansCn/navigation';
import onlinePay from './zhHansCn/onlinePay';
import operations from './zhHansCn/operations';
import orders from './zhHansCn/orders';
import othersChanges from './zhHansCn/othersChanges';
import ownSettings from './zhHansCn/ownSettings';
import print from './zhHansCn/print';
import printers from './zhHansCn/printers';
import promotions from './zhHansCn/promotions';
import purchase from './zhHansCn/purchase';
import rebates from './zhHansCn/rebates';
import referral from './zhHansCn/referral';
import savedBill from './zhHansCn/savedBill';
import scanners from './zhHansCn/scanners';
import scanStorage from './zhHansCn/scanStorage';
import settings from './zhHansCn/settings';
import smartTags from './zhHansCn/smartTags';
import staff from './zhHansCn/staff';
import start from './zhHansCn/start';
import statistics from './zhHansCn/statistics';
import stickers from './zhHansCn/stickers';
import stockCheck from './zhHansCn/stockCheck';
import stockFigures from './zhHansCn/stockFigures';
import ticket from './zhHansCn/ticket';

export default {
  ...aiFeatures,
  ...assistant,
  ...joining,
  ...getGoods,
  ...firstSteps,
  ...goodsFigures,
  ...stockFigures,
  ...smartTags,
  ...accounts,
  ...activities,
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
  ...onlinePay,
  ...othersChanges,
  ...ownSettings,
  ...orders,
  ...print,
  ...printers,
  ...purchase,
  ...savedBill,
  ...settings,
  ...staff,
  ...start,
  ...stockCheck,
  ...ticket,
  ...statistics,
  ...stickers,
};
