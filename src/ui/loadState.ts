/** How far the data of a screen is: `idle` until it is first requested. */
export type LoadState = 'idle' | 'loading' | 'done' | 'failed'
