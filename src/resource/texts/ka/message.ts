export default {
  feedbackBtn: 'გამოხმაურება',
  feedbackThanks: 'გმადლობთ გამოხმაურებისთვის',
  copyLink: 'ბმულის კოპირება',
  alipayNotInstalled: 'Alipay არ არის დაყენებული',
  locationPermissionNotEnabled: 'მდებარეობაზე წვდომა არ არის დაშვებული',
  sharingMissing: 'ეს მოწყობილობა გაზიარებას ვერ ახერხებს',
};
