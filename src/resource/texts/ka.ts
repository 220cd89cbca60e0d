import accounts from './ka/accounts';
import activities from './ka/activities';
import aiFeatures from './ka/aiFeatures';
import askingUpstream from './ka/askingUpstream';
import assistant from './ka/assistant';
import bill from './ka/bill';
import chainStockIn from './ka/chainStockIn';
import components from './ka/components';
import core from './ka/core';
import couponRules from './ka/couponRules';
import coupons from './ka/coupons';
import customer from './ka/customer';
import customerCare from './ka/customerCare';
import customerFile from './ka/customerFile';
import deviceSetup from './ka/deviceSetup';
import finance from './ka/finance';
import firstSteps from './ka/firstSteps';
import getGoods from './ka/getGoods';
import goods from './ka/goods';
import goodsAnalysis from './ka/goodsAnalysis';
import goodsBatch from './ka/goodsBatch';
import goodsEditor from './ka/goodsEditor';
import goodsFigures from './ka/goodsFigures';
import goodsStock from './ka/goodsStock';
import history from './ka/history';
import home from './ka/home';
import joining from './ka/joining';
import login from './ka/login';
import marketing from './ka/marketing';
import memberships from './ka/memberships';
import message from './ka/message';
import navigation from './ka/navigation';
import onlinePay from './ka/onlinePay';
import operations from './ka/operations';
import orders from './ka/orders';
import othersChanges from './ka/othersChanges';
import ownSettings from './ka/ownSettings';
import print from './ka/print';
import printers from './ka/printers';
import promotions from './ka/promotions';
import purchase from './ka/purchase';
import rebates from './ka/rebates';
import referral from './ka/referral';
import savedBill from './ka/savedBill';
import scanners from './ka/scanners';
import scanStorage from './ka/scanStorage';
import settings from './ka/settings';
import smartTags from './ka/smartTags';
import staff from './ka/staff';
import start from './ka/start';
import statistics from './ka/statistics';
import stickers from './ka/stickers';
import stockCheck from './ka/stockCheck';
import stockFigures from './ka/stockFigures';
import ticket from './ka/ticket';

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
