export default {
  feedbackBtn: 'フィードバック',
  feedbackThanks: 'ご意見ありがとうございます',
  copyLink: 'リンクをコピー',
  alipayNotInstalled: 'Alipay がインストールされていません',
  locationPermissionNotEnabled: '位置情報が許可されていません',
  sharingMissing: 'この端末では共有できません',
};
