export default {
  feedbackBtn: 'Feedback',
  feedbackThanks: 'Thank you for your feedback',
  copyLink: 'Copy link',
  openedElsewhere: 'Opened in another application',
  alipayNotInstalled: "Alipay isn't installed on this device",
  positionNotFound: 'Your position can’t be found right now: please type the address',
  locationPermissionNotEnabled: 'The location may not be used',
  sharingMissing: "This device can't share",
};
