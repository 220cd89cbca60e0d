export default {
  purchasePrice: '进货价',
};
