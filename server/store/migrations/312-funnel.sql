-- Devices on their way from an ad or a link to a playing account. The code is a random one, made by the page.
CREATE TABLE funnel_devices (
  dev TEXT PRIMARY KEY,
  -- Where it came from, by its first report, and the campaign that a download has to be counted for.
  seg JSON NOT NULL,
  utm JSON,
  first_at INTEGER NOT NULL,
  last_at INTEGER NOT NULL,
  -- On how many days it was seen.
  days INTEGER NOT NULL DEFAULT 1,
  -- An account was made on it.
  signed_up BOOLEAN NOT NULL DEFAULT 0
) WITHOUT ROWID;
CREATE INDEX funnel_devices_by_first_at ON funnel_devices (first_at);

CREATE TABLE funnel_steps (
  dev TEXT NOT NULL REFERENCES funnel_devices (dev) ON DELETE CASCADE,
  step TEXT NOT NULL,
  at INTEGER NOT NULL,
  -- How long it took, in ms.
  took INTEGER,
  PRIMARY KEY (dev, step)
) WITHOUT ROWID;

-- The campaign that brought whoever pays.
ALTER TABLE purchases ADD COLUMN tracking JSON;
