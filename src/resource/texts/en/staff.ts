export default {
  chainShops: 'Chain shops',
  ownShops: 'Own shops',
  operator: 'operator',
  salesperson: 'Salespeople',
  chooseShop: 'Choose shops',
  remeberLastSel: 'Remember the last choice',
  saleSplitEvenly: 'The sale is split evenly among the salespeople you choose',
  lastTime: 'Last time: %{names}',
  chooseAgain: 'Choose again',
  confirmCount: 'Confirm (%{count})',
};
