export default {
  chainShops: '连锁门店',
  ownShops: '本店铺',
  operator: '经办人',
  salesperson: '营业员',
  chooseShop: '选择门店',
  remeberLastSel: '记住上次选择',
  saleSplitEvenly: '选择多位营业员时，本单业绩将平均分配',
  lastTime: '上次：%{names}',
  chooseAgain: '再次选择',
  confirmCount: '确定（%{count}）',
};
