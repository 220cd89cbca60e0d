export default {
  feedbackBtn: 'გამოხმაურება',
  feedbackThanks: 'გმადლობთ გამოხმაურებისთვის',
  copyLink: 'ბმულის კოპირება',
  openedElsewhere: 'გახსნილია სხვა აპლიკაციაში',
  alipayNotInstalled: 'Alipay არ არის დაყენებული',
  positionNotFound: 'მდებარეობა ვერ მოიძებნა: ჩაწერეთ მისამართი',
  locationPermissionNotEnabled: 'მდებარეობაზე წვდომა არ არის დაშვებული',
  sharingMissing: 'ეს მოწყობილობა გაზიარებას ვერ ახერხებს',
};
