export default {
  chainShops: '連鎖門市',
  ownShops: '本店',
  operator: '經辦人',
  salesperson: '銷售人員',
  chooseShop: '選擇門店',
  remeberLastSel: '記住上次選擇',
  saleSplitEvenly: '選擇多位銷售人員時，本單業績平均分配',
  lastTime: '上次：%{names}',
  chooseAgain: '再次選擇',
  confirmCount: '確定（%{count}）',
};
