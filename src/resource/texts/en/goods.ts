export default {
  purchasePrice: 'Purchase price',
};
