export default {
  app: 'Applications',
};
