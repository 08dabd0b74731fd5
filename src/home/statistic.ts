/** Reloads the home page's business panel and its entries. */
export function refreshStatistic(): void {}

/** Reloads the business panel, the message switches and the newest messages. */
export function initHomepageStatistic(): void {}
