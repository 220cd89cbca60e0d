import accounts from './es/accounts';
import activities from './es/activities';
import aiFeatures from './es/aiFeatures';
import askingUpstream from './es/askingUpstream';
import assistant from './es/assistant';
import bill from './es/bill';
import chainStockIn from './es/chainStockIn';
import components from './es/components';
import core from './es/core';
import couponRules from './es/couponRules';
import coupons from './es/coupons';
import customer from './es/customer';
import customerCare from './es/customerCare';
import customerFile from './es/customerFile';
import deviceSetup from './es/deviceSetup';
import finance from './es/finance';
import firstSteps from './es/firstSteps';
import getGoods from './es/getGoods';
import goods from './es/goods';
import goodsAnalysis from './es/goodsAnalysis';
import goodsBatch from './es/goodsBatch';
import goodsEditor from './es/goodsEditor';
import goodsFigures from './es/goodsFigures';
import goodsStock from './es/goodsStock';
import history from './es/history';
import home from './es/home';
import joining from './es/joining';
import login from './es/login';
import marketing from './es/marketing';
import memberships from './es/memberships';
import message from './es/message';
import navigation from './es/navigation';
import onlinePay from './es/onlinePay';
import operations from './es/operations';
import orders from './es/orders';
import othersChanges from './es/othersChanges';
import ownSettings from './es/ownSettings';
import print from './es/print';
import printers from './es/printers';
import promotions from './es/promotions';
import purchase from './es/purchase';
import rebates from './es/rebates';
import referral from './es/referral';
import savedBill from './es/savedBill';
import scanners from './es/scanners';
import scanStorage from './es/scanStorage';
import settings from './es/settings';
import smartTags from './es/smartTags';
import staff from './es/staff';
import start from './es/start';
import statistics from './es/statistics';
import stickers from './es/stickers';
import stockCheck from './es/stockCheck';
import stockFigures from './es/stockFigures';
import ticket from './es/ticket';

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
