export default {
  cusAllNum: 'Customers',
  person: 'people',
  score: 'Points',
  spareMoney: 'Balance',
};
