export default {
  changedMeanwhile: '內容剛被他人修改，現在顯示的是最新內容，請核對後再操作',
  partsChangedMeanwhile: '他人剛修改了：%{parts}。現在顯示的是最新內容，請核對後再操作',
};
