export default {
  changedMeanwhile: '内容刚被他人修改，现在显示的是最新内容，请核对后再操作',
  partsChangedMeanwhile: '他人刚修改了：%{parts}。现在显示的是最新内容，请核对后再操作',
};
