export default {
  changedMeanwhile: '內容剛被他人修改，現在顯示的是最新內容，請核對後再操作',
  partsChangedMeanwhile: '他人剛修改了：%{parts}。現在顯示的是最新內容，請核對後再操作',
  bothChanged: '他人剛剛也修改了以下內容，以哪一個為準？',
  bothValues: '%{name}：%{theirs}（您填寫的是 %{yours}）',
  keepTheirs: '保留他人的',
  saveYours: '儲存我的',
  othersChangesKept: '已儲存。他人剛修改的內容也已保留：%{parts}',
};
