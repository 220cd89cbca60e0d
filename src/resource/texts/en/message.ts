export default {
  feedbackBtn: 'Feedback',
  feedbackThanks: 'Thank you for your feedback',
  copyLink: 'Copy link',
  openedElsewhere: 'Opened in another application',
  alipayNotInstalled: "Alipay isn't installed on this device",
  locationPermissionNotEnabled: 'The location may not be used',
  sharingMissing: "This device can't share",
};
