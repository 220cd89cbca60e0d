export default {
  changedMeanwhile:
    '他の人が内容を変更しました。最新の内容を表示しています。確認してからもう一度操作してください',
  partsChangedMeanwhile:
    '他の人が変更しました：%{parts}。最新の内容を表示しています。確認してからもう一度操作してください',
  bothChanged: '他の人も同じ項目を変更しました。どちらを残しますか？',
  bothValues: '%{name}：%{theirs}（あなたの入力：%{yours}）',
  keepTheirs: '相手の内容を残す',
  saveYours: '自分の内容を保存',
  othersChangesKept: '保存しました。他の人の変更も残っています：%{parts}',
};
