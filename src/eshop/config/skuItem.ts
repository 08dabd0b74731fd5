/** The look of a cell in the goods grid. */
export const skuItem = {
  skuImageWidth: 300,
  skuImageHeight: 300,
  descColor: 'rgba(0,0,0,0.8)',
  priceColor: 'var(--app-accent)',
  descMaxLines: 4,
}
