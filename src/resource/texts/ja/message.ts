export default {
  feedbackBtn: 'フィードバック',
  feedbackThanks: 'ご意見ありがとうございます',
  copyLink: 'リンクをコピー',
  openedElsewhere: '別のアプリで開きました',
  alipayNotInstalled: 'Alipay がインストールされていません',
  positionNotFound: '現在地を取得できません。住所を入力してください',
  locationPermissionNotEnabled: '位置情報が許可されていません',
  sharingMissing: 'この端末では共有できません',
};
