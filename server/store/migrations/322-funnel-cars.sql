-- The first car that was chosen on a device, of the step that tells it.
ALTER TABLE funnel_steps ADD COLUMN car TEXT;
