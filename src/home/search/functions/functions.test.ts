import { StackActions } from '@react-navigation/native';
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { playServices } from '../../../../server/core/outside';
import { openTestShop, openTestShopAs } from '../../../bill/testShop';
import { AppAlert } from '../../../components/popup/AppAlert';
import { Toast } from '../../../components/popup/Toast';
import type { ScanAdaptor } from '../../../components/scan/ScanAdaptor';
import { ScanSvc } from '../../../components/scan/ScanSvc';
import { LocalEventKeys, LocalSettings } from '../../../core/parameters/LocalSettings';
import { ParameterSvc } from '../../../core/parameters/ParameterSvc';
import { Features } from '../../../core/rights/Features';
import { RightsSvc } from '../../../core/rights/RightsSvc';
import { stores } from '../../../core/stores';
import { type TextKey, t } from '../../../core/texts/i18n';
import { goodsPages } from '../../../goods/list/goodsPages';
import { applyLanguage } from '../../../login/launch/applyLanguage';
import { offeredTiles } from '../../../marketing/home/marketingTiles';
import { frontNavigation } from '../../../navigation/frontNavigation';
import { navigationRef } from '../../../navigation/navigationRef';
import { ShareSvc } from '../../../platform/ShareSvc';
import type { ChainReport } from '../../../statistics/diary/chainReports';
import { HomeSvc } from '../../HomeSvc';
import { offeredQuickFuncs } from '../../quick/quickFuncItems';
import { findFunctions } from '../finders';
import { OVERVIEW_LIMIT } from '../GlobalSearchStore';
import { functionTitle } from './FunctionItem';
import { getFunctionItems } from './getFunctionItems';

// Its sheet draws itself in a way that only the bundler reads.
vi.mock('../../../components/picture/pickImages', () => ({ pickImages: async () => [] }));

const navigation = { navigate: vi.fn(), push: vi.fn(), dispatch: vi.fn() };

const open = (title: string) =>
  getFunctionItems()
    .find((item) => item.title === title)
    ?.customNavigate?.(navigation);

playServices('sms', 'manual');
beforeAll(openTestShop);

beforeEach(() => {
  vi.restoreAllMocks();
  vi.clearAllMocks();
  vi.spyOn(Toast, 'show').mockReturnValue();
  vi.spyOn(Toast, 'loading').mockReturnValue();
  vi.spyOn(Toast, 'dismiss').mockImplementation((callback) => callback?.());
  vi.spyOn(AppAlert, 'alert').mockReturnValue();
});

/** Presses a button of the alert that was shown last. */
const press = (button: number) =>
  vi.mocked(AppAlert.alert).mock.lastCall?.[2]?.[button].onPress?.();

test('full reductions are switched on at the first visit, then open at once', async () => {
  const save = vi.spyOn(ParameterSvc, 'save');
  runInAction(() => {
    stores.commonStore.enableFullReduction = false;
  });
  save.mockRejectedValueOnce(new Error('保存失败'));
  await open('fullReductionRecords');
  expect(AppAlert.alert).toHaveBeenCalledExactlyOnceWith('保存失败');
  expect(stores.commonStore.enableFullReduction).toBe(false);

  await open('fullReductionRecords');
  expect(stores.commonStore.enableFullReduction).toBe(true);
  press(0);
  expect(navigation.push.mock.calls).toEqual([
    ['WebScreen', { url: expect.stringContaining('/helpCenter/doc/') }],
  ]);
  expect(navigation.navigate).not.toHaveBeenCalled();
  press(1);
  await open('fullReductionRecords');
  expect(navigation.navigate.mock.calls).toEqual([
    ['FullReductionRecordScreen'],
    ['FullReductionRecordScreen'],
  ]);
  expect(save).toHaveBeenCalledTimes(2);
});

test('a shop without points is led to their settings', () => {
  for (const useScore of [true, false]) {
    runInAction(() => {
      stores.commonStore.useScore = useScore;
    });
    open('multiplePoints');
  }
  press(1);
  expect(navigation.navigate.mock.calls).toEqual([['MultiIntegralScreen'], ['ScoreIndexScreen']]);
});

test.each([
  ['张 三', 'staffName=%E5%BC%A0%20%E4%B8%89'],
  ['', undefined],
])('the text message page is opened in the name of "%s"', async (userName, expected) => {
  const { user } = stores.userStore;
  runInAction(() => {
    if (user) stores.userStore.user = { ...user, userName };
  });
  await open('smsMarketing');
  const [[name, { url }]] = navigation.navigate.mock.calls;
  expect([name, url]).toEqual(['WebScreen', expect.stringContaining('/sms/#/send/sendSMS?')]);
  const pairs = url.split('sendSMS?')[1].split('&');
  expect(pairs.find((pair: string) => pair.startsWith('staffName'))).toBe(expected);
  expect(pairs).toContain('skipAppCode=textSms');
});

test('the platforms are opened with a session of their own, or the failure is told', async () => {
  await open('Platform binding');
  expect(navigation.navigate.mock.calls[0][1].url).toMatch(/\/mop\/home\?sessionId=.{9,}&type=qk$/);
  vi.spyOn(HomeSvc, 'logInToPlatforms').mockRejectedValueOnce(new Error('网络未连接'));
  await open('Platform binding');
  expect(navigation.navigate).toHaveBeenCalledOnce();
  expect(AppAlert.alert).toHaveBeenCalledExactlyOnceWith('网络未连接');
});

test('the ways of adding clothes are shown until the user has had enough of them', async () => {
  await open('addNewGoods');
  await LocalSettings.setLocalSettingByKey(LocalEventKeys.hideAddGoodsMethodGuide, '1');
  await open('addNewGoods');
  expect(navigation.navigate.mock.calls).toEqual([
    ['AddGoodsGuideModal'],
    ['GoodsEditScreen', { type: 'add' }],
  ]);
});

test('where the chain makes the goods, no way that is searched for leads to new ones', async () => {
  const { commonStore } = stores;
  const { tenantParams, isChainShop } = commonStore;
  runInAction(() => {
    commonStore.tenantParams = { ...tenantParams, enable_chain: '1' };
    commonStore.isChainShop = true;
  });
  const answer = vi.spyOn(RightsSvc, 'mayCreateStyles').mockResolvedValue({ data: {} } as never);
  for (const title of ['addNewGoods', 'batchAddGoods']) await open(title);
  expect(navigation.navigate).not.toHaveBeenCalled();
  expect(Toast.show).toHaveBeenCalledTimes(2);
  answer.mockResolvedValue({ data: { val: true } } as never);
  await open('batchAddGoods');
  expect(navigation.navigate.mock.calls).toEqual([['BatchAddGoodsScreen']]);
  runInAction(() => Object.assign(commonStore, { tenantParams, isChainShop }));
});

test('a scanned bill of a supplier takes the place of the scanner', () => {
  const scan = vi.spyOn(ScanSvc.shared(), 'scan').mockResolvedValue();
  open('scanStorage');
  const adaptor = scan.mock.lastCall?.[0] as unknown as ScanAdaptor;
  for (const code of ['https://a.test/x?sn=S1&epid=5&billid=88', '6901234567890']) {
    expect(adaptor.parse(code)).toBe(false);
  }
  expect(navigation.dispatch.mock.calls.map(([action]) => action.payload.params)).toEqual([
    { param: { sn: 'S1', epid: '5', billid: '88' } },
    { param: { url: '6901234567890' } },
  ]);
  expect(navigation.dispatch.mock.lastCall?.[0].type).toBe(StackActions.replace('x').type);
});

test.each([
  ['isn’t found without a service for it', undefined, false, []],
  ['without the application', false, false, ['打开失败，请先安装微信']],
  ['when it doesn’t open', true, false, ['打开失败，请检查微信后重试']],
  ['when it opens', true, true, []],
])('the mall %s', (_case, isInstalled, isOpened, told) => {
  ShareSvc.reachesOthers = isInstalled !== undefined;
  vi.spyOn(ShareSvc, 'isInstall').mockImplementation((_platform, done) =>
    done(Boolean(isInstalled)),
  );
  vi.spyOn(ShareSvc, 'launchMiniProgram').mockImplementation((_program, done) => done(isOpened));
  open('mallMiniProgram');
  expect(vi.mocked(Toast.show).mock.calls.flat()).toEqual(told);
});

test('whatever another page offers is found by its name', async () => {
  const find = (term: string) => findFunctions(term, 99);
  for (const term of ['钱包', '会员', '充值', '退货', '收款', '拿货', '优惠券', '业绩', '帮助']) {
    expect.soft(await find(term), term).not.toHaveLength(0);
  }
  for (const { title } of [...offeredTiles(), ...offeredQuickFuncs(), ...goodsPages()]) {
    const found = await find(t(title));
    const called = found.filter((item) => [item.title, ...(item.alsoCalled ?? [])].includes(title));
    expect.soft(called, title).toHaveLength(1);
  }
});

test.each([
  ['refund', ['Return']],
  ['return', ['Return', 'Return to a supplier']],
  ['suppliers', ['Suppliers']],
  ['refunds', ['Return']],
  ['employees', ['Staff']],
  ['barcodes', ['Label printing']],
  ['inventory', ['Goods list', 'Stock check']],
  ['visit pass', ['Use a visit pass', 'Visit passes']],
  ['AI centre', ['AI centre', 'Operations assistant', 'Marketing texts']],
  ['chain acc', ['Chain accounts']],
])('in English “%s” finds each place once', async (typed, expected) => {
  await applyLanguage('en');
  const report = { text: 'chainCheckBalanceNote', screen: 'ChainCheckBalanceNoteScreen' };
  const found = await findFunctions(typed, 3, [report as ChainReport]);
  const names = found.map(functionTitle);
  await applyLanguage('zh-cn');
  expect(names).toEqual(expected);
});

/** What shopkeepers look for after a day at the till, by what it leads to. */
const EVENING: Partial<Record<TextKey, Record<string, string>>> = {
  moneyAccounts: {
    en: 'cash, cash count, cash up, drawer',
    es: 'caja, efectivo, arqueo',
    ja: '現金, 残高',
    ka: 'სალარო, ნაღდი',
    ru: 'касса, наличные, ящик',
    th: 'เงินสด, ลิ้นชัก',
    'zh-cn': '现金, 钱箱, 对账',
    'zh-tw': '現金, 錢箱',
  },
  staffManage: {
    en: 'clerk, cashier, employees',
    es: 'dependienta, cajero, empleado',
    ja: '店員, 従業員',
    ka: 'მოლარე, გამყიდველი',
    ru: 'кассир, продавец, персонал',
    th: 'แคชเชียร์, คนขาย',
    'zh-cn': '店员, 收银员',
    'zh-tw': '店員, 收銀員',
  },
  staffPerformance: {
    en: 'commission',
    es: 'comisión',
    ja: '歩合',
    ka: 'საკომისიო',
    ru: 'комиссия',
    th: 'ค่าคอมมิชชั่น',
    'zh-cn': '提成, 奖金',
    'zh-tw': '提成, 抽成',
  },
  businessDiary: {
    en: 'month, end of day, takings, profit, close till, closing',
    es: 'mes, cierre, beneficio, cerrar caja',
    ja: '今月, 利益, 日報, レジ締め',
    ka: 'თვე, მოგება, ბრუნვა, სალაროს დახურვა',
    ru: 'месяц, выручка, прибыль, итоги, закрытие кассы, закрыть смену',
    th: 'เดือน, กำไร, สรุปยอด, ปิดกะ',
    'zh-cn': '本月, 利润, 日结, 营业额, 打烊',
    'zh-tw': '本月, 利潤, 日結, 營業額, 打烊',
  },
  addStockCheck: {
    en: 'stocktake, quick check, count, broken, damaged, loss',
    es: 'recuento, inventario rápido, contar, dañado, roto',
    ja: '棚卸し, クイック棚卸, 破損',
    ka: 'ინვენტარიზაცია, სწრაფი აღწერა, დათვლა, დაზიანებული',
    ru: 'инвентаризация, быстрая ревизия, пересчет, брак, списание',
    th: 'ตรวจนับ, นับสต็อกด่วน, เช็คสต็อก, ชำรุด',
    'zh-cn': '点货, 盘货, 快速盘点, 清点, 破损, 报损',
    'zh-tw': '點貨, 快速盤點, 清點, 破損, 報損',
  },
  pointsRules: {
    en: 'loyalty',
    es: 'fidelidad',
    ja: '特典',
    ka: 'ლოიალობა',
    ru: 'лояльность',
    th: 'สะสมแต้ม',
    'zh-cn': '积分规则',
    'zh-tw': '集點',
  },
  multiplePoints: {
    en: 'double points, members day',
    es: 'puntos dobles',
    ja: '会員デー',
    ka: 'ორმაგი ქულები',
    ru: 'двойные баллы',
    th: 'แต้มสองเท่า',
    'zh-cn': '双倍, 会员日',
    'zh-tw': '雙倍, 會員日',
  },
  incomeExpenses: {
    en: 'rent, wages, costs',
    es: 'alquiler, sueldos, gastos',
    ja: '家賃, 経費, 給料',
    ka: 'ქირა, ხელფასი, ხარჯები',
    ru: 'аренда, зарплата, расходы',
    th: 'ค่าเช่า, เงินเดือน, ค่าใช้จ่าย',
    'zh-cn': '房租, 工资, 费用',
    'zh-tw': '房租, 薪資, 費用',
  },
  receiveMoney: {
    en: 'debts, who owes',
    es: 'deuda, fiado',
    ja: 'ツケ, 売掛, 未収',
    ka: 'ვალი, ნისია',
    ru: 'долг, долги',
    th: 'หนี้, ค้างชำระ',
    'zh-cn': '欠款, 赊账, 还款',
    'zh-tw': '欠款, 賒帳, 還款',
  },
  suppliers: {
    en: 'pay supplier, vendors',
    es: 'pagar proveedor',
    ja: '支払い',
    ka: 'გადახდა',
    ru: 'оплатить',
    th: 'จ่ายเงิน',
    'zh-cn': '付款, 对账',
    'zh-tw': '付款',
  },
  transfers: {
    en: 'move between shops',
    es: 'mover',
    ja: '移動',
    ka: 'გადატანა',
    ru: 'переместить',
    th: 'โอน',
    'zh-cn': '调货, 串货',
    'zh-tw': '調貨',
  },
  goodsAnalysis: {
    en: 'slow sellers, best sellers',
    es: 'más vendidos',
    ja: '売れ筋',
    ka: 'უძრავი',
    ru: 'неликвид',
    th: 'ขายดี',
    'zh-cn': '滞销, 爆款',
    'zh-tw': '滯銷, 暢銷',
  },
  shopManage: {
    en: 'store, address',
    es: 'sucursal, dirección',
    ja: '住所',
    ka: 'მისამართი',
    ru: 'адрес',
    th: 'ที่อยู่',
    'zh-cn': '店铺, 地址',
    'zh-tw': '店鋪, 地址',
  },
  batchAdjustPrice: {
    en: 'change prices, markdown',
    es: 'cambiar precios',
    ja: '値下げ',
    ka: 'ფასები',
    ru: 'переоценка',
    th: 'ปรับราคา',
    'zh-cn': '改价, 调价, 涨价',
    'zh-tw': '改價, 調價',
  },
  newbieTask_createPurBackBill: {
    en: 'faulty, send back',
    es: 'defectuosos',
    ja: '不良品',
    ka: 'წუნდებული',
    ru: 'брак',
    th: 'ส่งคืน',
    'zh-cn': '退厂, 次品, 采购退货',
    'zh-tw': '退廠',
  },
  coupons: {
    en: 'gift card, vouchers',
    es: 'vale, tarjeta regalo',
    ja: '商品券, ギフトカード',
    ka: 'ვაუჩერი, სასაჩუქრე ბარათი',
    ru: 'подарочный сертификат, ваучер',
    th: 'บัตรของขวัญ, บัตรกำนัล',
    'zh-cn': '代金券, 礼品卡',
    'zh-tw': '禮券, 禮物卡',
  },
  quickSaleOrder: {
    en: 'deposit, layaway',
    es: 'señal, anticipo',
    ja: '内金, 取り置き',
    ka: 'ავანსი, ბე',
    ru: 'предоплата, задаток',
    th: 'มัดจำ, จอง',
    'zh-cn': '定金, 预订',
    'zh-tw': '訂金, 預訂',
  },
  refundGoods: {
    en: 'refund, exchange',
    es: 'reembolso, cambio',
    ja: '返金, 交換',
    ka: 'გადაცვლა',
    ru: 'вернуть, обмен',
    th: 'คืนเงิน, เปลี่ยนสินค้า',
    'zh-cn': '退款, 换货',
    'zh-tw': '退款, 換貨',
  },
};

test.each(['zh-cn', 'zh-tw', 'en', 'es', 'ja', 'ka', 'ru', 'th'])(
  'in “%s” a shopkeeper’s own words find what she means, and each function has a name of its own',
  async (language) => {
    await applyLanguage(language);
    for (const [title, words] of Object.entries(EVENING)) {
      for (const word of words[language].split(', ')) {
        const found = await findFunctions(word, OVERVIEW_LIMIT);
        expect
          .soft(
            found.map((item) => item.title),
            word,
          )
          .toContain(title);
      }
    }
    const names = getFunctionItems().map(functionTitle);
    const shared = names.filter((name, index) => names.indexOf(name) !== index);
    await applyLanguage('zh-cn');
    expect(names.length).toBeGreaterThan(60);
    expect(shared).toEqual([]);
  },
);

test.each([true, false])(
  'stock of a wholesaler can be looked up while one is linked: %s',
  (isWrConnected) => {
    const { wrCommonStore } = stores;
    stores.wrCommonStore = { isWrConnected } as typeof wrCommonStore;
    const titles = getFunctionItems().map(({ title }) => title);
    stores.wrCommonStore = wrCommonStore;
    expect(titles.includes('Upstream inventory quick check')).toBe(isWrConnected);
  },
);

/** The words of the trade, by the function that they name. */
const TRADE: Partial<Record<TextKey, string>> = {
  addSale: '开单 收银 收钱 找零 卖货 结账',
  suspendedList: '挂单 取单',
  quickSaleOrder: '定金 订金 押金 预订 留货',
  refundGoods: '退货 退款 换货 换码',
  BillHistoryScreen: '流水 补打小票 作废',
  receiveMoney: '欠款 赊账 挂账 还款 催款',
  rechargeMoney: '充值 储值',
  moneyAccounts: '现金 数钱 点钱 对账 钱箱 备用金',
  businessDiary: '交班 日结 打烊 营业额',
  incomeExpenses: '房租 水电 工资',
  addPurchase: '进货',
  suppliers: '付款 货款',
  addStockCheck: '盘点 点货 报损',
  transfers: '调货 串货',
  labelPrinting: '打标签 打条码 吊牌',
  goodsList: '库存 断码',
  batchAdjustPrice: '改价',
  useTimesCard: '次卡',
  pointsRules: '积分',
  smsMarketing: '短信',
  staffPerformance: '员工提成 提成 业绩',
  staffManage: '店员 考勤',
  addCustomer: '办卡',
  coupons: '优惠券 代金券',
};

test('a word of the trade finds the page that does it before any other', async () => {
  for (const [title, words] of Object.entries(TRADE)) {
    for (const word of words.split(' ')) {
      const [first] = await findFunctions(word, OVERVIEW_LIMIT);
      expect.soft(first?.title, word).toBe(title);
    }
  }
});

test.each([
  ['en', 'vat'],
  ['en', 'tax'],
  ['es', 'iva'],
  ['ja', '消費税'],
  ['ka', 'დღგ'],
  ['ru', 'налоги'],
  ['th', 'ภาษี'],
  ['zh-cn', '税'],
  ['zh-tw', '稅'],
])(
  'in “%s” nobody is sent to the reports for “%s”, which they don’t have',
  async (language, word) => {
    await applyLanguage(language);
    const found = await findFunctions(word, OVERVIEW_LIMIT);
    await applyLanguage('zh-cn');
    expect(found.map(({ title }) => title)).not.toContain('businessDiary');
  },
);

/** Goods come back from the bill with which they were sold: who returns some finds it in the list. */
const SHARED_PAGES = [['refundGoods', 'BillHistoryScreen']];

test('each function opens a page of its own', async () => {
  const opened = new Map<string, TextKey[]>();
  const calls: unknown[][] = [];
  const note = (...call: unknown[]) => void calls.push(call);
  vi.spyOn(frontNavigation, 'navigate').mockImplementation(note);
  vi.spyOn(navigationRef, 'navigate').mockImplementation(note);
  navigation.navigate.mockImplementation(note);
  navigation.push.mockImplementation(note);
  for (const { title, targetScreen, params, customNavigate } of getFunctionItems()) {
    calls.length = 0;
    if (customNavigate) await customNavigate(navigation);
    else note(targetScreen, params);
    // The others ask something first.
    if (!calls.length) continue;
    const [name, given = {}] = calls[0];
    const { store: _store, ...own } = given as { store?: object };
    const page = JSON.stringify([name, own]);
    opened.set(page, [...(opened.get(page) ?? []), title]);
  }
  expect(opened.size).toBeGreaterThan(40);
  const shared = [...opened.values()].filter((titles) => titles.length > 1);
  expect(shared).toEqual(SHARED_PAGES);
});

test('nothing is found that the shop hasn’t, and a closed way hides no open one', async () => {
  const { commonStore, userStore } = stores;
  const { tenantParams, canOpenMall } = commonStore;
  const find = async (title: TextKey) =>
    (await findFunctions(t(title), 99)).filter((item) => item.title === title);
  const found = [];
  for (const has of [true, false]) {
    runInAction(() => {
      commonStore.tenantParams = { ...tenantParams, enable_chain: has ? '1' : '0' };
      commonStore.canOpenMall = has;
    });
    found.push([(await find('onlineShop')).length, (await find('chains')).length]);
  }
  expect(found).toEqual([
    [1, 1],
    [0, 0],
  ]);
  runInAction(() => Object.assign(commonStore, { tenantParams, canOpenMall }));

  // Who only checks the stock sees the list of goods for it.
  vi.spyOn(userStore, 'isBoss').mockReturnValue(false);
  vi.spyOn(commonStore, 'hasPermission').mockImplementation(
    (right) => right === Features.check.query,
  );
  expect(await find('goodsList')).toMatchObject([{ params: { initTabMode: 'GoodsListPage' } }]);
});

test('who only buys from wholesalers finds what his menu has, and no till', async () => {
  await openTestShopAs('13800000013');
  expect(getFunctionItems().map(({ targetScreen }) => targetScreen)).toEqual([
    'SupplierListScreenV3',
    'OneKeyDownloadListScreenV3',
    'SupplierAccountScreenV3',
    'GetGoodsCheckGoodsScreen',
    'GetGoodsScreenV3',
    'IncomeExpensesScreen',
  ]);
});
