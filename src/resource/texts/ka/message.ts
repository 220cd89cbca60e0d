export default {
  feedbackBtn: 'გამოხმაურება',
  feedbackThanks: 'გმადლობთ გამოხმაურებისთვის',
  copyLink: 'ბმულის კოპირება',
  openedElsewhere: 'გახსნილია სხვა აპლიკაციაში',
  alipayNotInstalled: 'Alipay არ არის დაყენებული',
  locationPermissionNotEnabled: 'მდებარეობაზე წვდომა არ არის დაშვებული',
  sharingMissing: 'ეს მოწყობილობა გაზიარებას ვერ ახერხებს',
};
