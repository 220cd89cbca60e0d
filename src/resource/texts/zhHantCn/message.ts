export default {
  feedbackBtn: '意見回饋',
  feedbackThanks: '感謝您的意見',
  copyLink: '複製連結',
  openedElsewhere: '已在其他應用程式中開啟',
  alipayNotInstalled: '開啟失敗，請先安裝支付寶',
  positionNotFound: '暫時無法取得位置，請手動填寫',
  locationPermissionNotEnabled: '未開啟定位權限',
  sharingMissing: '目前裝置不支援分享',
};
