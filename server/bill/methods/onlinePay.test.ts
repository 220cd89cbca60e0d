/*
 * Runs the online payment, merchant, withdrawal and card photo requests end to end against a test
 * shop that is opened anew before each test. Requests go through a logged-in person, while rows
 * are prepared or checked directly with the record and ledger functions. In these requests `ask`
 * gives the answer itself, and `post` gives the envelope with `code`, `msg` and `data`, which is
 * what a refusal is read from. Applications and withdrawals stay pending until a test calls
 * `decideOutside`, so its place among the steps matters.
 */
import { encode } from 'jpeg-js';
import { beforeEach, expect, test } from 'vitest';
import { FlagCode } from '../../../src/finance/onlinePay/FlagCode';
import { decideOutside } from '../../core/background/outsideWork';
import { savePicture } from '../../core/documents/pictures';
import { sentCode } from '../../core/people/smsCodes';
import { post, total } from '../../core/records/ledger';
import { annotate, dateText, insert, records, update } from '../../core/records/record';
import { squaresOf } from '../../finance/sampleCards';
import { signBankContract, walletOf } from '../../finance/wallet';
import { merchantServicePage } from '../../pages/merchantPages';
import { logIn, openTestShop } from '../../testShop';

/**
 * Handed straight to the record functions as a session, so that a test can reach rows without
 * sending a request.
 */
const UNIT_1 = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
const UNIT_2 = { ...UNIT_1, unitId: 2, shopId: 21, userId: 201 };

/**
 * Replaced before each test. Helpers read it when they are called, so they must not keep a copy of
 * it.
 */
let boss: ReturnType<typeof logIn>;

beforeEach(() => {
  openTestShop();
  boss = logIn();
});

/**
 * Isn't reset between tests, so every call gives other bytes ("photo 1", "photo 2") and two photos
 * are equal only where a test reuses an id on purpose.
 */
let photos = 0;
function photo() {
  photos += 1;
  return savePicture('image/jpeg', Buffer.from(`photo ${photos}`));
}

/** The boss's other unit takes no online payments yet. */
const enterSecondUnit = () => boss.ask('vx-mdm-rofa-change-unit', { unitId: 2, shopId: 21 });

/**
 * Answers for the unit and shop that the boss is in at that moment, so the same call may change
 * its answer after a change of unit.
 */
const isOpen = () => boss.ask('vx-config-ugr-tenant-checkOnlinePayChannel').val as boolean;

/**
 * Each call saves five new photos. A test that wants the same photos in several applications must
 * call this once and spread the result.
 */
const application = () => ({
  tenantId: 'QL1002',
  mchName: '小树苗',
  licenceNo: '9133',
  licenceNoValidity: '2039-01-01',
  contact: '李木子',
  commTel: '13800000001',
  identityNo: '330100199001010017',
  identityNoValidity: '2038-01-01',
  provCode: '330000',
  cityCode: '330100',
  areaCode: '330106',
  addr: '解放街25号',
  settleAcct: '6225',
  settleAcctName: '李木子',
  settleBankAllName: '招商银行西湖区支行',
  settleBankCode: '108',
  isCiticAcct: false,
  identityFront: photo(),
  identityBack: photo(),
  shopFront: photo(),
  shopInside: photo(),
  bankCard: photo(),
});

test('an application is refused for a photo sent twice, corrected, and then opens payment', () => {
  enterSecondUnit();
  const { ask } = boss;
  const state = () => ask('vx-pay-citic-getApplyRecordbyTenantId', { tenantId: 'QL1002' })?.status;
  // Sending takes two requests: the first stores the form and gives its id, the second applies
  // with that id, which travels as a parameter and not in the form.
  const send = (form: object) => {
    const { val } = ask('vx-pay-citic-createRecordOnce', form);
    return ask('vx-pay-citic-applyPayForSubMch', undefined, { applyRecordId: val });
  };
  expect(isOpen()).toBe(false);
  const form = application();
  // Both sides of the identity card get one photo id here, and this is the reason for the refusal
  // below.
  send({ ...form, identityBack: form.identityFront, hashKey: 'first' });
  expect(state()).toBe(0);
  // Without an argument the fresh application is still undecided (0). Only with infinity, as
  // below, is it decided however new it is.
  decideOutside();
  expect(state()).toBe(0);
  decideOutside(Number.POSITIVE_INFINITY);
  expect(state()).toBe(-1);
  expect(isOpen()).toBe(false);

  // The photos are those of the refused application, so sending them again in a later form doesn't
  // count as a repetition. Only one within a form does.
  send({ ...form, hashKey: 'second' });
  decideOutside(Number.POSITIVE_INFINITY);
  expect(state()).toBe(5);
  expect(isOpen()).toBe(true);
  // Two applications were sent by now, but just one row keeps flag 1.
  expect(records('payApplication', { flag: 1 }, UNIT_2)).toHaveLength(1);

  // The next one is taken back for another, which is refused: money still goes to the accepted card.
  send({ ...form, settleAcct: '6227', hashKey: 'taken back' });
  send({ ...form, settleAcct: '6226', bankCard: form.shopFront, hashKey: 'third' });
  decideOutside(Number.POSITIVE_INFINITY);
  // The status follows the latest application, while the bank data follows the accepted one, so
  // after a refusal the two speak of different cards.
  expect(state()).toBe(-1);
  expect(ask('vx-mdm-merchant-getSubMchBankInfo').bankAccountNo).toBe('6225');
});

test('nobody applies for another unit, without the right, or without all documents', () => {
  // The form names the tenant of the second unit, and this test never enters that unit.
  const form = { ...application(), hashKey: 'x' };
  expect(boss.post('vx-pay-citic-createRecordOnce', form).msg).toContain('本单位');
  // The tenant is put right below, so that the missing photo is the only reason left to refuse.
  const { shopInside: _photo, ...incomplete } = form;
  expect(
    boss.post('vx-pay-citic-createRecordOnce', { ...incomplete, tenantId: 'QL1001' }).msg,
  ).toContain('不完整');
  const clerk = logIn('13800000003');
  for (const apiKey of [
    'vx-pay-citic-getApplyRecordbyTenantId',
    'vx-mdm-merchant-list',
    'vx-mdm-merchant-save',
    'vx-mdm-merchant-walletInfo',
    'vx-mdm-merchant-finCashBill-create',
  ]) {
    // The key stands beside the message so that a failure in the loop shows which request it was.
    expect([apiKey, clerk.post(apiKey, { tenantId: 'QL1001', money: 1 }).msg]).toEqual([
      apiKey,
      expect.stringContaining('您当前暂无该权限'),
    ]);
  }
  // The clerk may still ask for the merchant, but the answer leaves out the application's data.
  expect(clerk.ask('vx-mdm-merchant-get')).not.toHaveProperty('subMchData');
});

test('a merchant goes through its steps, the code of its owner and the check', () => {
  const get = () => boss.ask('vx-mdm-merchant-get');
  const save = (form: object) => boss.ask('vx-mdm-merchant-save', form).val;
  // The first save has no id and creates the application. The later steps must land in the same
  // one.
  const id = save({
    ownerName: '李木子',
    ownerIdCard: '330100199001010017',
    ownerIdCardValid: '20380312',
    ownerIdCardFront: photo(),
    ownerIdCardBack: photo(),
  });
  const bankCard = { bankDocId: photo(), bankAccountNo: '6225880000001234', bankName: '招商银行' };
  // Without an id the step belongs to the same application.
  expect(save(bankCard)).toBe(id);
  expect(get().stepCapability).toBe(5);
  // The shop's photos and address aren't saved yet, so the commit is refused before any code
  // matters.
  expect(boss.post('vx-mdm-merchant-commit', { id }).msg).toContain('全部资料');
  save({
    shopAppearDoc: photo(),
    shopInsideDoc: photo(),
    subMchAddress: '万象城3楼',
    ownerPhone: '13800000001',
    provCode: '330000',
    cityCode: '330100',
    areaCode: '330106',
    addrDetail: '3楼',
  });
  // The answer shows the first three and the last four digits only: 13800000001 becomes
  // 138****0001.
  expect(boss.ask('vx-mdm-merchant-sendVerifyCode', { id }).bossPhone).toBe('138****0001');
  expect(boss.post('vx-mdm-merchant-commit', { id, verifyCode: '1' }).msg).toContain('验证码错误');
  // The code is looked up by phone and purpose, so both must match those it was sent for.
  const verifyCode = sentCode('13800000001', 'merchant');
  boss.ask('vx-mdm-merchant-commit', { id, verifyCode });
  // Once committed, the data is frozen, even for a step that was saved before with the same
  // values.
  expect(boss.post('vx-mdm-merchant-save', { id, ...bankCard }).msg).toContain('不能修改');
  decideOutside(Number.POSITIVE_INFINITY);
  const { rows } = boss.ask('vx-mdm-merchant-list');
  expect(rows.find((merchant: { id: number }) => merchant.id === id).state).toBe(FlagCode.Passed);

  // The shop of the first merchant is not to be had.
  const shops = boss.ask('vx-config-getMerchantShopList', undefined, { subMerchantId: id }).rows;
  // Shop 11 belongs to another merchant (2) and shop 12 is free (0), which the attempts below
  // confirm.
  expect(shops.map(({ useFlag }: { useFlag: number }) => useFlag)).toEqual([2, 0]);
  const use = (shopIds: number[]) =>
    boss.post('vx-config-saveMerchantUseShop', { subMerchantId: id, shopIds });
  expect(use([11]).msg).toContain('其他商户');
  // Shop 21 is in the second unit, so for this session it doesn't exist.
  expect(use([21]).msg).toContain('不存在');
  expect(use([12]).code).toBe(0);
});

test('a shop takes online payments once somebody’s card gets them', () => {
  const [accepted] = records('payApplication', { status: 5 }, UNIT_1);
  // Takes the accepted application out of the way, so that payment being open rests on the passed
  // merchant alone.
  update('payApplication', accepted.id, { flag: 0 }, UNIT_1);
  const [merchant] = records('merchant', { state: FlagCode.Passed }, UNIT_1);
  expect(isOpen()).toBe(true);
  // Shop 12 isn't among the shops of that merchant yet, so payment is closed there although shop
  // 11 has it.
  boss.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: 12 });
  const wallet = walletOf(12, UNIT_1);
  const way = { typeId: 16384, accountId: wallet?.id, money: 50, payFlag: 0, tallyType: 2 };
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '扫码客户' }).val;
  const main = { hashKey: 'scan', shopId: 12, compId, rechargeMoney: 50, proDate: dateText() };
  const { val: billId } = boss.ask('vx-mdm-payForRechargeMoney', { main, payways: [way] });
  const pay = () =>
    boss.post('vx-rofa-viprecharge-launchMisOnlinePay', { billId, payCode: '280000000000000001' });
  expect([isOpen(), pay().msg]).toEqual([false, '当前门店未开通在线支付']);
  // The list replaces the former one, so shop 11 has to be named again to keep it.
  const shops = { subMerchantId: merchant.id, shopIds: [11, 12] };
  boss.ask('vx-config-saveMerchantUseShop', shops);
  expect([isOpen(), pay().code]).toEqual([true, 0]);
});

/** A customer has paid by scan. */
function collect(money: number) {
  // Books the money on the wallet of shop 11 with a bare sale, so no scan or outside answer is
  // needed.
  const { id } = insert('sale', { form: {} }, UNIT_1);
  const { id: a } = walletOf(11, UNIT_1) as { id: number };
  post(id, dateText(), [{ what: 'account', a, num: money }]);
  return id;
}

test('a withdrawal needs the signature, is taken once, and never exceeds the wallet', () => {
  const wallet = walletOf(11, UNIT_1) as { id: number };
  collect(500);
  // Read after collecting, because the wallet may hold money from the test shop already.
  const balance = total('account', wallet.id);
  const take = (money: number, hashKey: string) =>
    boss.post('vx-mdm-merchant-finCashBill-create', { money, hashKey });
  expect(take(10, 'a').msg).toContain('签约');
  const { status, signData } = boss.ask('vx-mdm-merchant-getSignContract');
  expect(status).toBe(0);
  signBankContract(signData);
  expect(boss.ask('vx-mdm-merchant-getSignContract').status).toBe(1);

  // Both requests carry the key 'a'. The balance below falls by 10 and not by 20, so the second
  // one took nothing.
  expect([take(10, 'a').data, take(10, 'a').data].map(({ val }) => val)).toHaveLength(2);
  expect(total('account', wallet.id)).toBeCloseTo(balance - 10, 6);
  // The wallet holds 10 less than `balance` by now, so asking for all of `balance` is 10 too much.
  expect(take(balance, 'b').msg).toContain('超过');
  expect(take(-5, 'c').msg).toContain('正确');
  // Less than a cent is no amount that can be paid out.
  expect(take(0.001, 'd').msg).toContain('正确');

  const { rows } = boss.ask('vx-mdm-merchant-findFinCashBill', { state: 0 }, { pageSize: 1 });
  // The card number is masked down to its last four digits.
  expect(rows[0]).toMatchObject({ money: 10, bankAccountNo: '************1234' });
  decideOutside(Number.POSITIVE_INFINITY);
  expect(boss.ask('vx-mdm-merchant-finCashBill-get', { id: rows[0].id }).state).toBe(1);
  // Money that leaves the wallet is shown as negative in its flow.
  const flow = boss.ask('vx-rofa-merchant-acctFlow', {}, { pageSize: 1 });
  expect(flow.rows[0]).toMatchObject({ type: 'withdrawal', money: -10 });
});

test('a signature holds for the card that was signed for, not for one that a manager names later', () => {
  collect(500);
  const take = (hashKey: string) =>
    boss.post('vx-mdm-merchant-finCashBill-create', { money: 10, hashKey });
  const sign = () => signBankContract(boss.ask('vx-mdm-merchant-getSignContract').signData);
  sign();
  expect(take('to his own').code).toBe(0);

  const manager = logIn('13800000002');
  const [former] = records('merchant', { state: FlagCode.Passed }, UNIT_1);
  const ownerPhone = '13911112222';
  // The owner's data stays that of the former merchant. Just the phone and the bank card are the
  // manager's choice.
  const own = { ...former.subMchData, ownerPhone, bankName: '工商银行', bankAccountNo: '62220001' };
  const { ownerName, ownerIdCard, ownerIdCardValid, ownerIdCardFront, ownerIdCardBack } = own;
  const { subMchAddress, provCode, cityCode, areaCode, addrDetail, bankName, bankAccountNo } = own;
  const owner = { ownerName, ownerIdCard, ownerIdCardValid, ownerIdCardFront, ownerIdCardBack };
  const place = { subMchAddress, ownerPhone, provCode, cityCode, areaCode, addrDetail };
  // Hides the counter of the same name within this test. `photo` still counts with the outer one.
  const photos = { shopAppearDoc: photo(), shopInsideDoc: photo() };
  const { val: id } = manager.ask('vx-mdm-merchant-save', owner);
  manager.ask('vx-mdm-merchant-save', { ...photos, ...place });
  manager.ask('vx-mdm-merchant-save', { bankDocId: photo(), bankName, bankAccountNo });
  // The code goes to the phone that the manager named, so passing this check proves nothing about
  // the boss's consent.
  manager.ask('vx-mdm-merchant-sendVerifyCode', { id });
  manager.ask('vx-mdm-merchant-commit', { id, verifyCode: sentCode(ownerPhone, 'merchant') });
  decideOutside(Number.POSITIVE_INFINITY);
  const use = (subMerchantId: number, shopIds: number[]) =>
    manager.ask('vx-config-saveMerchantUseShop', { subMerchantId, shopIds });
  // The former merchant must let go of shop 11 first, since a shop that another merchant holds is
  // refused.
  use(former.id, []);
  use(id, [11]);

  expect(take('to another').msg).toContain('签约');
  const { status, signData } = boss.ask('vx-mdm-merchant-getSignContract');
  expect(status).toBe(0);
  const address = new URL(`http://x/web/bankSign?formData=${signData}`);
  // The page must name the new card before the former one, so that the signer sees the change. The
  // `s` flag lets the pattern run across lines.
  expect(merchantServicePage(address)).toMatch(/工商银行 \*+0001.*原卡.*招商银行 \*+1234/s);
  // Who gives the shop back to its merchant needn't sign again.
  use(id, []);
  use(former.id, [11]);
  expect(take('to his own again').code).toBe(0);
});

test('only who was chosen sees payments, and only those of the last minutes', () => {
  const clerk = logIn('13800000003');
  // Without minutes the field is left out altogether, and the saved setting is what remains.
  const ask = (minutes?: number) =>
    clerk.post('vx-rofa-viceScanPayFlow', undefined, {
      ...(minutes && { payFlowQryPreMinutes: minutes }),
    });
  expect(ask().msg).toContain('权限');
  boss.ask('vx-rofa-payNotifyConfig-save', {
    payFlowQry: 1,
    payFlowQryPreMinutes: 10,
    staffIds: '103',
  });
  collect(70);
  const longAgo = collect(80);
  annotate('sale', longAgo, { form: { payTime: '2026-01-01 10:00:00' } }, UNIT_1);
  // 100,000 minutes are about 69 days, yet the sale of 80 with its old payment time stays out.
  expect(ask(100_000).data.rows).toEqual([
    { tradeTime: expect.any(String), amount: 70, shopName: '人民路店' },
  ]);
});

test('the moves of the wallet tell when money came, the newest first', () => {
  // The later time goes to the sale that is made first, so the expected order can come only from
  // the payment time and not from the ids. Being at the end of the day, both also come before
  // earlier moves and fill the page of two.
  const times = ['23:59:59', '23:59:58'].map((time) => `${dateText()} ${time}`);
  for (const payTime of times) annotate('sale', collect(90), { form: { payTime } }, UNIT_1);
  const { rows } = boss.ask('vx-rofa-merchant-acctFlow', {}, { pageSize: 2 });
  expect(rows.map(({ time }: { time: string }) => time)).toEqual(times);
});

test.each([
  [1, { name: '李木子', id: '330100199001010017' }],
  [2, { validDate: '2018.03.12-2038.03.12' }],
  [0, {}],
])('the photo of card %i reads %j', (number, reads) => {
  // Draws a grey picture whose bottom ten rows hold a strip of black and white squares, from which
  // the card is told.
  const width = 160;
  const height = 106;
  const data = Buffer.alloc(4 * width * height, 200);
  const squares = squaresOf(number);
  for (let row = height - 10; row < height; row += 1) {
    for (let column = 0; column < width; column += 1) {
      // The squares share the width equally. With 16 of them each would be 10 pixels wide, and
      // column 25 would fall into square 2.
      const isBlack = squares[Math.floor(column / (width / squares.length))];
      // Four bytes make a pixel and the fill ends before the fourth. Row 96, column 0 begins at 4
      // * (96 * 160 + 0) = 61440.
      data.fill(isBlack ? 0 : 255, 4 * (row * width + column), 4 * (row * width + column) + 3);
    }
  }
  // JPEG loses detail, so the reading has to survive blurred edges between squares.
  const id = savePicture('image/jpeg', encode({ data, width, height }, 80).data);
  const url = `http://x/doc/stream/${id}!org`;
  const read = (fields?: object) =>
    boss.ask('vx-mdm-idCardDetect', { frontUrl: url, backUrl: url }, fields);
  expect(read()).toEqual(reads);
  // Only card 1 has a name to be written in Latin letters. For the others it must stay undefined.
  expect(read({ language: 'en' }).name).toBe('name' in reads ? 'Li Muzi' : undefined);
});
