export default {
  feedbackBtn: '反馈',
  feedbackThanks: '感谢您的反馈',
  copyLink: '复制链接',
  openedElsewhere: '已在其他应用中打开',
  alipayNotInstalled: '打开失败，请先安装支付宝',
  positionNotFound: '暂时无法获取位置，请手动填写',
  locationPermissionNotEnabled: '未开启定位权限',
  sharingMissing: '当前设备不支持分享',
};
