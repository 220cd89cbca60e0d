export default {
  changedMeanwhile: '他の人が内容を変更しました。最新の内容を表示しています。確認してからもう一度操作してください',
  partsChangedMeanwhile: '他の人が変更しました：%{parts}。最新の内容を表示しています。確認してからもう一度操作してください',
};
