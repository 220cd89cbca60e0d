export default {
  changedMeanwhile: '内容刚被他人修改，现在显示的是最新内容，请核对后再操作',
  partsChangedMeanwhile: '他人刚修改了：%{parts}。现在显示的是最新内容，请核对后再操作',
  bothChanged: '他人刚刚也修改了以下内容，以哪一个为准？',
  bothValues: '%{name}：%{theirs}（您填写的是 %{yours}）',
  keepTheirs: '保留他人的',
  saveYours: '保存我的',
  othersChangesKept: '已保存。他人刚修改的内容也已保留：%{parts}',
};
