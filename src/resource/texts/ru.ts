import accounts from './ru/accounts';
import activities from './ru/activities';
import aiFeatures from './ru/aiFeatures';
import askingUpstream from './ru/askingUpstream';
import assistant from './ru/assistant';
import bill from './ru/bill';
import chainStockIn from './ru/chainStockIn';
import components from './ru/components';
import core from './ru/core';
import couponRules from './ru/couponRules';
import coupons from './ru/coupons';
import customer from './ru/customer';
import customerCare from './ru/customerCare';
import customerFile from './ru/customerFile';
import deviceSetup from './ru/deviceSetup';
import finance from './ru/finance';
import firstSteps from './ru/firstSteps';
import getGoods from './ru/getGoods';
import goods from './ru/goods';
import goodsAnalysis from './ru/goodsAnalysis';
import goodsBatch from './ru/goodsBatch';
import goodsEditor from './ru/goodsEditor';
import goodsFigures from './ru/goodsFigures';
import goodsStock from './ru/goodsStock';
import history from './ru/history';
import home from './ru/home';
import joining from './ru/joining';
import login from './ru/login';
import marketing from './ru/marketing';
import memberships from './ru/memberships';
import message from './ru/message';
import navigation from './ru/navigation';
import onlinePay from './ru/onlinePay';
import operations from './ru/operations';
import orders from './ru/orders';
import othersChanges from './ru/othersChanges';
import ownSettings from './ru/ownSettings';
import print from './ru/print';
import printers from './ru/printers';
import promotions from './ru/promotions';
import purchase from './ru/purchase';
import rebates from './ru/rebates';
import referral from './ru/referral';
import savedBill from './ru/savedBill';
import scanners from './ru/scanners';
import scanStorage from './ru/scanStorage';
import settings from './ru/settings';
import smartTags from './ru/smartTags';
import staff from './ru/staff';
import start from './ru/start';
import statistics from './ru/statistics';
import stickers from './ru/stickers';
import stockCheck from './ru/stockCheck';
import stockFigures from './ru/stockFigures';
import ticket from './ru/ticket';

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
