import accounts from './zhHantCn/accounts';
import activities from './zhHantCn/activities';
import aiFeatures from './zhHantCn/aiFeatures';
import askingUpstream from './zhHantCn/askingUpstream';
import assistant from './zhHantCn/assistant';
import bill from './zhHantCn/bill';
import chainStockIn from './zhHantCn/chainStockIn';
import components from './zhHantCn/components';
import core from './zhHantCn/core';
import couponRules from './zhHantCn/couponRules';
import coupons from './zhHantCn/coupons';
import customer from './zhHantCn/customer';
import customerCare from './zhHantCn/customerCare';
import customerFile from './zhHantCn/customerFile';
import deviceSetup from './zhHantCn/deviceSetup';
import finance from './zhHantCn/finance';
import firstSteps from './zhHantCn/firstSteps';
import getGoods from './zhHantCn/getGoods';
import goods from './zhHantCn/goods';
import goodsAnalysis from './zhHantCn/goodsAnalysis';
import goodsBatch from './zhHantCn/goodsBatch';
import goodsEditor from './zhHantCn/goodsEditor';
import goodsFigures from './zhHantCn/goodsFigures';
import goodsStock from './zhHantCn/goodsStock';
import history from './zhHantCn/history';
import home from './zhHantCn/home';
import joining from './zhHantCn/joining';
import login from './zhHantCn/login';
import marketing from './zhHantCn/marketing';
import memberships from './zhHantCn/memberships';
import message from './zhHantCn/message';
import navigation from './zhHantCn/navigation';
import onlinePay from './zhHantCn/onlinePay';
import operations from './zhHantCn/operations';
import orders from './zhHantCn/orders';
import othersChanges from './zhHantCn/othersChanges';
import ownSettings from './zhHantCn/ownSettings';
import print from './zhHantCn/print';
import printers from './zhHantCn/printers';
import promotions from './zhHantCn/promotions';
import purchase from './zhHantCn/purchase';
import rebates from './zhHantCn/rebates';
import referral from './zhHantCn/referral';
import savedBill from './zhHantCn/savedBill';
import scanners from './zhHantCn/scanners';
import scanStorage from './zhHantCn/scanStorage';
import settings from './zhHantCn/settings';
import smartTags from './zhHantCn/smartTags';
import staff from './zhHantCn/staff';
import start from './zhHantCn/start';
import statistics from './zhHantCn/statistics';
import stickers from './zhHantCn/stickers';
import stockCheck from './zhHantCn/stockCheck';
import stockFigures from './zhHantCn/stockFigures';
import ticket from './zhHantCn/ticket';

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
