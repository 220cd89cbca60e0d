import accounts from './en/accounts';
import activities from './en/activities';
import aiFeatures from './en/aiFeatures';
import askingUpstream from './en/askingUpstream';
import assistant from './en/assistant';
import bill from './en/bill';
import chainStockIn from './en/chainStockIn';
import components from './en/components';
import core from './en/core';
import couponRules from './en/couponRules';
import coupons from './en/coupons';
import customer from './en/customer';
import customerCare from './en/customerCare';
import customerFile from './en/customerFile';
import deviceSetup from './en/deviceSetup';
import finance from './en/finance';
import firstSteps from './en/firstSteps';
import getGoods from './en/getGoods';
import goods from './en/goods';
import goodsAnalysis from './en/goodsAnalysis';
import goodsBatch from './en/goodsBatch';
import goodsEditor from './en/goodsEditor';
import goodsFigures from './en/goodsFigures';
import goodsStock from './en/goodsStock';
import history from './en/history';
import home from './en/home';
import joining from './en/joining';
import login from './en/login';
import marketing from './en/marketing';
import memberships from './en/memberships';
import message from './en/message';
import navigation from './en/navigation';
import onlinePay from './en/onlinePay';
import operations from './en/operations';
import orders from './en/orders';
import othersChanges from './en/othersChanges';
import ownSettings from './en/ownSettings';
import print from './en/print';
import printers from './en/printers';
import promotions from './en/promotions';
import purchase from './en/purchase';
import rebates from './en/rebates';
import referral from './en/referral';
import savedBill from './en/savedBill';
import scanners from './en/scanners';
import scanStorage from './en/scanStorage';
import settings from './en/settings';
import smartTags from './en/smartTags';
import staff from './en/staff';
import start from './en/start';
import statistics from './en/statistics';
import stickers from './en/stickers';
import stockCheck from './en/stockCheck';
import stockFigures from './en/stockFigures';
import ticket from './en/ticket';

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
