export default {
  chainShops: 'ქსელის მაღაზიები',
  ownShops: 'საკუთარი მაღაზიები',
  operator: 'პასუხისმგებელი',
  salesperson: 'გამყიდველები',
  chooseShop: 'აირჩიეთ მაღაზიები',
  remeberLastSel: 'არჩევანის დამახსოვრება',
  saleSplitEvenly: 'გაყიდვა თანაბრად ნაწილდება არჩეულ გამყიდველებზე',
  lastTime: 'წინა ჯერზე: %{names}',
  chooseAgain: 'ხელახლა არჩევა',
  confirmCount: 'არჩევა (%{count})',
};
