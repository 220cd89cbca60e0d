import accounts from './th/accounts';
import activities from './th/activities';
import aiFeatures from './th/aiFeatures';
import askingUpstream from './th/askingUpstream';
import assistant from './th/assistant';
import bill from './th/bill';
import chainStockIn from './th/chainStockIn';
import components from './th/components';
import core from './th/core';
import couponRules from './th/couponRules';
import coupons from './th/coupons';
import customer from './th/customer';
import customerCare from './th/customerCare';
import customerFile from './th/customerFile';
import deviceSetup from './th/deviceSetup';
import finance from './th/finance';
import firstSteps from './th/firstSteps';
import getGoods from './th/getGoods';
import goods from './th/goods';
import goodsAnalysis from './th/goodsAnalysis';
import goodsBatch from './th/goodsBatch';
import goodsEditor from './th/goodsEditor';
import goodsFigures from './th/goodsFigures';
import goodsStock from './th/goodsStock';
import history from './th/history';
import home from './th/home';
import joining from './th/joining';
import login from './th/login';
import marketing from './th/marketing';
import memberships from './th/memberships';
import message from './th/message';
import navigation from './th/navigation';
import onlinePay from './th/onlinePay';
import operations from './th/operations';
import orders from './th/orders';
import othersChanges from './th/othersChanges';
import ownSettings from './th/ownSettings';
import print from './th/print';
import printers from './th/printers';
import promotions from './th/promotions';
import purchase from './th/purchase';
import rebates from './th/rebates';
import referral from './th/referral';
import savedBill from './th/savedBill';
import scanners from './th/scanners';
import scanStorage from './th/scanStorage';
import settings from './th/settings';
import smartTags from './th/smartTags';
import staff from './th/staff';
import start from './th/start';
import statistics from './th/statistics';
import stickers from './th/stickers';
import stockCheck from './th/stockCheck';
import stockFigures from './th/stockFigures';
import ticket from './th/ticket';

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
