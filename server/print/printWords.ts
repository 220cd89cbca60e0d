import { LanguageType } from '../../src/print/LanguageType';

const LANGUAGES = [
  LanguageType.ZH,
  LanguageType.ZH_TW,
  LanguageType.EN,
  LanguageType.KO,
  LanguageType.TH,
  LanguageType.RU,
] as string[];

/** What stands on papers beside the shop's own words, in the order of the languages above. */
const WORDS = {
  sale: ['销售单', '銷售單', 'Sale', '판매서', 'บิลขาย', 'Продажа'],
  saleReturn: ['退货单', '退貨單', 'Return', '반품서', 'ใบคืนสินค้า', 'Возврат'],
  order: ['销售订单', '銷售訂單', 'Sales order', '판매 주문서', 'ใบสั่งจอง', 'Заказ'],
  purchase: ['进货单', '進貨單', 'Purchase', '매입서', 'บิลซื้อ', 'Закупка'],
  purchaseReturn: [
    '进货退货单',
    '進貨退貨單',
    'Purchase return',
    '매입 반품서',
    'ใบคืนผู้ขาย',
    'Возврат поставщику',
  ],
  purchaseOrder: [
    '进货订单',
    '進貨訂單',
    'Purchase order',
    '매입 주문서',
    'ใบสั่งซื้อ',
    'Заказ поставщику',
  ],
  payment: ['付款单', '付款單', 'Payment', '지급서', 'บิลจ่ายเงิน', 'Оплата поставщику'],
  collection: ['收款单', '收款單', 'Receipt', '입금서', 'บิลรับเงิน', 'Приём оплаты'],
  timesCard: [
    '次卡开卡单',
    '次卡開卡單',
    'Card sale',
    '이용권 판매서',
    'บิลขายบัตรนับครั้ง',
    'Продажа карты',
  ],
  recharge: ['充值单', '儲值單', 'Top-up', '충전서', 'บิลเติมเงิน', 'Пополнение'],
  transfer: ['调拨单', '調撥單', 'Transfer', '이동서', 'ใบโอนสินค้า', 'Перемещение'],
  summary: ['订单汇总', '訂單彙總', 'Order summary', '주문 요약', 'สรุปใบสั่ง', 'Сводка заказа'],
  statement: ['对账单', '對帳單', 'Statement', '거래 명세', 'ใบแจ้งยอด', 'Выписка'],
  cancelled: ['已作废', '已作廢', 'Cancelled', '취소됨', 'ยกเลิกแล้ว', 'Отменено'],
  test: ['打印测试', '列印測試', 'Test page', '테스트 인쇄', 'ทดสอบการพิมพ์', 'Пробная печать'],
  testText: [
    '打印机工作正常',
    '印表機工作正常',
    'The printer works',
    '프린터가 정상입니다',
    'เครื่องพิมพ์ทำงานปกติ',
    'Принтер работает',
  ],

  billNo: ['单号', '單號', 'No.', '번호', 'เลขที่', 'Номер'],
  date: ['日期', '日期', 'Date', '날짜', 'วันที่', 'Дата'],
  customer: ['客户', '客戶', 'Customer', '고객', 'ลูกค้า', 'Клиент'],
  guest: ['散客', '散客', 'Walk-in customer', '일반 고객', 'ลูกค้าทั่วไป', 'Без имени'],
  supplier: ['供应商', '供應商', 'Supplier', '공급처', 'ผู้ขาย', 'Поставщик'],
  staff: ['店员', '店員', 'Staff', '직원', 'พนักงาน', 'Продавец'],
  outShop: ['调出门店', '調出門市', 'From', '출고 매장', 'จากร้าน', 'Откуда'],
  inShop: ['调入门店', '調入門市', 'To', '입고 매장', 'ไปร้าน', 'Куда'],
  period: ['期间', '期間', 'Period', '기간', 'ช่วงเวลา', 'Период'],
  remark: ['备注', '備註', 'Remark', '비고', 'หมายเหตุ', 'Примечание'],
  phone: ['电话', '電話', 'Phone', '전화', 'โทร', 'Тел.'],

  code: ['款号', '款號', 'Style', '품번', 'รหัส', 'Артикул'],
  name: ['名称', '名稱', 'Name', '품명', 'ชื่อ', 'Название'],
  color: ['颜色', '顏色', 'Colour', '색상', 'สี', 'Цвет'],
  size: ['尺码', '尺碼', 'Size', '사이즈', 'ไซซ์', 'Размер'],
  num: ['数量', '數量', 'Qty', '수량', 'จำนวน', 'Кол.'],
  price: ['原价', '原價', 'List', '정가', 'ราคาเต็ม', 'Цена'],
  discount: ['折扣', '折扣', 'Disc.', '할인', 'ส่วนลด', 'Скидка'],
  realprice: ['单价', '單價', 'Price', '단가', 'ราคา', 'Со скидкой'],
  total: ['小计', '小計', 'Total', '소계', 'รวม', 'Сумма'],
  serialNumber: ['序号', '序號', 'No.', '번호', 'ลำดับ', '№'],
  specifications: ['型号规格', '型號規格', 'Specs', '규격', 'สเปก', 'Модель'],
  gift: ['赠', '贈', 'Gift', '증정', 'แถม', 'Подарок'],

  sum: ['合计', '合計', 'Sum', '합계', 'รวม', 'Итого'],
  activity: ['活动优惠', '活動優惠', 'Promotion', '행사 할인', 'โปรโมชัน', 'Акция'],
  coupon: ['优惠券', '優惠券', 'Coupon', '쿠폰', 'คูปอง', 'Купон'],
  scorePaid: ['积分抵扣', '積分折抵', 'Points used', '포인트 사용', 'ใช้แต้มลด', 'Оплата баллами'],
  favor: ['抹零', '去尾數', 'Rounded off', '절사', 'ปัดเศษ', 'Округление'],
  rounding: ['取整', '取整', 'Rounding', '반올림', 'ปัดยอด', 'Округление итога'],
  otherCost: ['其他费用', '其他費用', 'Other costs', '기타 비용', 'ค่าใช้จ่ายอื่น', 'Прочее'],
  verified: ['核销往单', '沖帳往單', 'Earlier bills', '이전 전표', 'บิลก่อนหน้า', 'Прежние счета'],
  due: ['应收', '應收', 'Due', '받을 금액', 'ยอดชำระ', 'К оплате'],
  toReturn: ['应退', '應退', 'To return', '환불할 금액', 'ยอดคืน', 'К возврату'],
  toPay: ['应付', '應付', 'To pay', '지급할 금액', 'ยอดที่ต้องจ่าย', 'К оплате'],
  received: ['实收', '實收', 'Received', '받은 금액', 'รับเงิน', 'Получено'],
  returned: ['实退', '實退', 'Returned', '환불 금액', 'คืนเงิน', 'Возвращено'],
  paid: ['实付', '實付', 'Paid', '지급 금액', 'จ่ายแล้ว', 'Оплачено'],
  change: ['找零', '找零', 'Change', '거스름돈', 'เงินทอน', 'Сдача'],
  cashGiven: ['收到现金', '收到現金', 'Cash given', '받은 현금', 'รับเงินสด', 'Наличными'],
  storedPay: ['储值支付', '儲值付款', 'Stored money', '적립금 결제', 'เงินเติม', 'С депозита'],
  giftPay: ['赠送金支付', '贈送金付款', 'Gift money', '보너스 결제', 'เงินโบนัส', 'Бонусами'],
  timesCardPay: ['次卡抵扣', '次卡折抵', 'Visit pass', '이용권 사용', 'บัตรนับครั้ง', 'Абонемент'],
  voucher: ['团购券', '團購券', 'Group-buy voucher', '바우처', 'คูปองดีล', 'Ваучер'],
  deposit: ['定金抵扣', '訂金折抵', 'Deposit', '계약금', 'เงินมัดจำ', 'Задаток'],
  unpaid: ['未支付', '未支付', 'unpaid', '미결제', 'ยังไม่จ่าย', 'не оплачено'],
  debt: ['本单欠款', '本單欠款', 'Still owed', '미수금', 'ค้างชำระ', 'Долг'],
  credit: ['本单结余', '本單結餘', 'Credit', '잔액', 'คงเหลือ', 'Остаток'],
  balance: ['账户结余', '帳戶結餘', 'Balance', '계정 잔액', 'ยอดบัญชี', 'Баланс'],
  owed: ['累计欠款', '累計欠款', 'Total owed', '누적 미수', 'ค้างสะสม', 'Общий долг'],
  gifted: ['赠送金额', '贈送金額', 'Gift money', '증정 금액', 'เงินโบนัส', 'Подарено'],
  scoreEarned: ['本单积分', '本單積分', 'Points', '적립 포인트', 'แต้มที่ได้', 'Баллы'],
  scoreTotal: ['累计积分', '累計積分', 'All points', '총 포인트', 'แต้มสะสม', 'Всего баллов'],
  otherShops: ['其他门店', '其他門市', 'Other shops', '다른 매장', 'ร้านอื่น', 'Другие магазины'],
  beginMoney: ['期初结余', '期初結餘', 'Opening', '기초 잔액', 'ยอดยกมา', 'На начало'],
  endMoney: ['期末结余', '期末結餘', 'Closing', '기말 잔액', 'ยอดยกไป', 'На конец'],
  thanks: [
    '谢谢惠顾，欢迎再来',
    '謝謝惠顧，歡迎再來',
    'Thank you, see you again',
    '감사합니다',
    'ขอบคุณที่อุดหนุน',
    'Спасибо за покупку',
  ],
} satisfies Record<string, string[]>;

export type Word = keyof typeof WORDS;
export type Say = (word: Word) => string;

export const isWord = (name: string): name is Word => name in WORDS;

export function wordsIn(language: unknown): Say {
  const place = Math.max(0, LANGUAGES.indexOf(String(language)));
  return (word) => WORDS[word][place];
}
