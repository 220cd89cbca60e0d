export default {
  chainShops: 'ร้านในเครือ',
  ownShops: 'ร้านของเรา',
  operator: 'ผู้ทำรายการ',
  salesperson: 'พนักงานขาย',
  chooseShop: 'เลือกร้าน',
  remeberLastSel: 'จำที่เลือกครั้งก่อน',
  saleSplitEvenly: 'ถ้าเลือกพนักงานขายหลายคน ยอดขายบิลนี้จะแบ่งเท่ากัน',
  lastTime: 'ครั้งก่อน: %{names}',
  chooseAgain: 'เลือกอีกครั้ง',
  confirmCount: 'ตกลง (%{count})',
};
