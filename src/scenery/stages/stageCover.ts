/** How many prize stages fill the window now. What lies behind them need not be drawn. */
let covers = 0;

/** To be called once the stage has drawn its first picture. Answers how to take the cover away again. */
export function coverScene(): () => void {
  covers++;
  let lifted = false;
  return () => {
    if (!lifted) covers--;
    lifted = true;
  };
}

export function stageCovers(): boolean {
  return covers > 0;
}
