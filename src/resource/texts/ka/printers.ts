export default {
  bluetoothStartFailed: 'Bluetooth ვერ ჩაირთო. სცადეთ ხელახლა',
  bluetoothOffNoSearch: 'Bluetooth გამორთულია, მოწყობილობების პოვნა შეუძლებელია',
  bluetoothDeviceNotFound: 'Bluetooth მოწყობილობა ვერ მოიძებნა. შეამოწმეთ, ჩართულია თუ არა',
  bluetoothPairingFailed: 'Bluetooth დაწყვილება ვერ მოხერხდა',
  bleConnectFailTip1:
    'Bluetooth კავშირი ვერ დამყარდა. შეამოწმეთ, რომ პრინტერი ჩართულია, ახლოსაა და სხვა ტელეფონთან არ არის დაკავშირებული',
  bluetoothDisconnectFailed: 'Bluetooth-ის გათიშვა ვერ მოხერხდა',
  bluetoothWriteFailed: 'Bluetooth-ით მონაცემების გაგზავნა ვერ მოხერხდა. სცადეთ ხელახლა!',
  bluetoothNeedsTitle: 'Bluetooth ბეჭდვას კიდევ სჭირდება',
  bluetoothNeedsTip: 'შეეხეთ დასაყენებლად, შემდეგ დაბეჭდეთ ხელახლა',
  bluetoothNeedsDone: 'ყველაფერი მზადაა, შეგიძლიათ დაბეჭდოთ',
  needsLocationPermission: 'ზუსტი მდებარეობის ნებართვა',
  needsLocationService: 'მდებარეობის სერვისის ჩართვა',
  needsNearbyPermission: 'ახლომდებარე მოწყობილობების ნებართვა',
  needsBluetooth: 'Bluetooth-ის ჩართვა',
};
