export default {
  chainShops: 'チェーン店舗',
  ownShops: '自店',
  operator: '担当者',
  salesperson: '販売員',
  chooseShop: '店舗を選択',
  remeberLastSel: '前回の選択を記憶',
  saleSplitEvenly: '販売員を複数選ぶと、この伝票の売上は均等に配分されます',
  lastTime: '前回：%{names}',
  chooseAgain: 'もう一度選ぶ',
  confirmCount: '決定（%{count}）',
};
