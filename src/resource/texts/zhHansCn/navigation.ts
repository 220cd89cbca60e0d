export default {
  screenUnavailable: '此版本暂不支持“%{name}”',
  explanation: '说明',
  returnHomeEvenDataMayNotSave: '返回首页后，未保存的内容可能会丢失，确定返回吗？',
  backEvenNotSave: '未保存的内容将丢失，确定返回吗？',
};
