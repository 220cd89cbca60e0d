export default {
  app: 'แอป',
};
